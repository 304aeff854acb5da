/*
 * A bottom sheet with four ways to begin creating. A tile doesn't start its action: it removes the
 * sheet's page and passes `begin` along as the result, which `startCreating` receives from
 * `openOverlay` and calls. The close button removes the page without a result, so nothing is
 * called then.
 */
import { usePage } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import assetIcon from "../../ui/assets/publish-asset.svg";
import albumIcon from "../../ui/assets/publish-photo-album.svg";
import templateIcon from "../../ui/assets/publish-template.svg";
import toolIcon from "../../ui/assets/publish-tool.svg";
import { BottomSheet } from "../../ui/BottomSheet";
import { Icon } from "../../ui/Icon";
import styles from "./CreateActionSheet.module.css";
import { publishFromAlbum, publishFromAssets } from "./createActions";

/**
 * The title doubles as the React key, so no two entries may share one.
 */
const ACTIONS = [
  {
    icon: assetIcon,
    title: "从资产中发表",
    subtitle: "发布你创作过的作品吧",
    begin: publishFromAssets,
  },
  {
    icon: albumIcon,
    title: "从相册中发表",
    subtitle: "相册素材，即刻分享",
    begin: publishFromAlbum,
  },
  {
    icon: templateIcon,
    title: "模板中心",
    subtitle: "超多模板，一键拍同款",
    // Wrapped in a function because the entry is built when the module loads; a bare call would
    // open the page at that moment.
    begin: () => pages.open("/template-center"),
  },
  {
    icon: toolIcon,
    title: "创作工具",
    subtitle: "AI图片视频生成，创意随心",
    begin: () => pages.open("/create"),
  },
];

/** Closes with the chosen way to begin, so that its page opens once the sheet is gone. */
export function CreateActionSheet() {
  // The sheet's own page, which both the tiles and the close button remove.
  const page = usePage();

  return (
    <BottomSheet label="开始创作">
      <div className={styles.sheet}>
        <span className={styles.handle} />
        {ACTIONS.map(({ icon, title, subtitle, begin }) => (
          <button
            key={title}
            type="button"
            className={styles.tile}
            onClick={() => pages.remove(page, begin)}
          >
            <img src={icon} alt="" width={24} height={24} />
            <span>
              <strong>{title}</strong>
              <small>{subtitle}</small>
            </span>
            <Icon name="chevronRight" size={20} />
          </button>
        ))}
        <button
          type="button"
          className={styles.close}
          aria-label="关闭"
          onClick={() => pages.remove(page)}
        >
          <Icon name="close" size={20} />
        </button>
      </div>
    </BottomSheet>
  );
}
