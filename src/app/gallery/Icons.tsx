/*
 * Draws every icon in iconNames as a button that copies the icon's name, so the grid follows that
 * list without changes here.
 */
import { copyText } from "../../platform/copyText";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { Icon, iconNames } from "../../ui/Icon";
import type { GalleryGroup } from "./GalleryGroup";
import styles from "./Icons.module.css";

export const Icons: GalleryGroup = {
  title: "图标",
  specimens: {
    点按复制名称: () => (
      <div className={styles.grid}>
        {iconNames.map((name) => (
          <button key={name} type="button" onClick={() => void copy(name)}>
            <Icon name={name} />
            {name}
          </button>
        ))}
      </div>
    ),
  },
};

/**
 * When copying doesn't succeed, the toast shows the bare name so it can still be read.
 */
async function copy(name: string) {
  CustomSnackBar.showCenterToast((await copyText(name)) ? `已复制 ${name}` : name);
}
