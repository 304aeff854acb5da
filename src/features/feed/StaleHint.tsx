/*
 * Tells the person that the posts on screen are old because updating failed. It stays away when
 * the failure was already told or there are no posts.
 */
import { observer } from "mobx-react-lite";
import styles from "./StaleHint.module.css";
import type { WaterfallController } from "./WaterfallController";

export const StaleHint = observer(({ feed: { list } }: { feed: WaterfallController }) => {
  const { failure, isFailureTold, isOffline, posts } = list;
  if (!failure || isFailureTold || posts.items.length === 0) return null;
  return (
    <p className={styles.hint} role="status">
      {isOffline ? "网络不佳" : "暂时无法更新"}，正在显示之前的内容
    </p>
  );
});
