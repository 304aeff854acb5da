import { observer } from "mobx-react-lite";
import { ApiError } from "../../api/ApiError";
import styles from "./StaleHint.module.css";
import type { WaterfallController } from "./WaterfallController";

/** A quiet word that the posts shown may not be the newest. It goes when they are. */
export const StaleHint = observer(({ feed: { list } }: { feed: WaterfallController }) => {
  const { failure, isFailureTold, posts } = list;
  if (!failure || isFailureTold || posts.items.length === 0) return null;
  const hasAnswered = failure instanceof ApiError && failure.status !== undefined;
  return (
    <p className={styles.hint} role="status">
      {hasAnswered ? "暂时无法更新" : "网络不佳"}，正在显示之前的内容
    </p>
  );
});
