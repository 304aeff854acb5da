/*
 * Stands in for a feed without content, with a hint to pull down and a button that calls
 * `onReload`.
 */
import styles from "./EmptyFeed.module.css";
import { Icon } from "./Icon";

export function EmptyFeed({ onReload }: { onReload: () => void }) {
  return (
    <div className={styles.place}>
      <Icon name="picture" size={80} />
      <h2>暂无内容</h2>
      <p>下拉刷新试试吧</p>
      <button type="button" onClick={onReload}>
        <Icon name="refresh" size={18} />
        重新加载
      </button>
    </div>
  );
}
