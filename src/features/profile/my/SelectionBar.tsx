/*
 * Shows how many works are selected, with buttons to end the selection or delete them.
 */
import { observer } from "mobx-react-lite";
import { Icon } from "../../../ui/Icon";
import type { MyController } from "./MyController";
import styles from "./SelectionBar.module.css";

/**
 * The controller's `deleteSelected` passes on the question to confirm, so the button itself
 * doesn't ask. It stays disabled until the selection is usable.
 */
export const SelectionBar = observer(({ my }: { my: MyController }) => (
  <div className={styles.bar} role="toolbar" aria-label="管理作品">
    <button type="button" aria-label="结束管理" onClick={() => my.selection.end()}>
      <Icon name="close" size={20} />
    </button>
    <span role="status">已选：{my.selection.items.length}个</span>
    <button
      type="button"
      className={styles.delete}
      disabled={!my.selection.isUsable}
      onClick={() => void my.deleteSelected()}
    >
      <Icon name="delete" size={18} />
      删除
    </button>
  </div>
));
