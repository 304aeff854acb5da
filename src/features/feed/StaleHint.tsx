import { observer } from "mobx-react-lite";
import styles from "./StaleHint.module.css";
import type { WaterfallController } from "./WaterfallController";

/** A quiet word that the posts shown may not be the newest. It goes when they are. */
export const StaleHint = observer(({ feed: { list } }: { feed: WaterfallController }) => {
  if (!list.failure || list.posts.items.length === 0) return null;
  return (
    <p className={styles.hint} role="status">
      网络不佳，正在显示之前的内容
    </p>
  );
});
