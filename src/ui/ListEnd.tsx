/*
 * Shows what stands below the items of a paged list: a retry button, a spinner, the closing words
 * or an empty line. As an observer, it follows the list's state by itself.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import type { PagedList } from "../kernel/PagedList";
import styles from "./ListEnd.module.css";
import { Spinner } from "./Spinner";
import { useComeback } from "./useComeback";

interface Props {
  posts: Pick<PagedList<unknown>, "state" | "error" | "isLoadingMore" | "hasEnded" | "retry">;
  endText?: string;
  end?: ReactNode;
}

export const ListEnd = observer(({ posts, endText = "没有更多内容了", end }: Props) => {
  useComeback(posts.error, () => posts.retry());
  if (posts.state === "loadMoreFailed")
    return (
      <button type="button" className={styles.retry} onClick={() => void posts.retry()}>
        加载失败，点击重试
      </button>
    );
  if (posts.isLoadingMore)
    return (
      <p className={styles.more}>
        <Spinner size={18} />
      </p>
    );
  // `end` wins over `endText`. A `null` counts as not given, because of `??`.
  if (posts.hasEnded) return end ?? <p className={styles.end}>{endText}</p>;
  return <p className={styles.more} />;
});
