/*
 * Stands in for a tab's content when the episode has no scenes, and leads to where they are
 * written.
 */
import { Icon } from "../../../ui/Icon";
import type { ProductionController } from "../ProductionController";
import styles from "./tab.module.css";

export const NoScenes = ({ controller }: { controller: ProductionController }) => (
  <div className={styles.empty}>
    <Icon name="film" size={32} />
    当前剧集暂无场景
    <small>请先前往剧本创作界面为该剧集添加场景内容</small>
    <button type="button" className={styles.act} onClick={() => controller.write()}>
      前往剧本创作
    </button>
  </div>
);
