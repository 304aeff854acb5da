/*
 * Shows an item's comments in a bottom sheet, with the composer below the scrolling list. The item
 * owns the thread, so closing and reopening the sheet continues with the same one. The start value
 * decides what the sheet opens with, and drag distances are passed on to the caller through
 * onDrag.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { CustomAvatar } from "../../../media/CustomAvatar";
import { CommentComposer } from "../../../posts/comments/CommentComposer";
import { CommentThread } from "../../../posts/comments/CommentThread";
import { FollowButton } from "../../../posts/people/FollowButton";
import { openPersonPage } from "../../../posts/people/openPersonPage";
import type { Post } from "../../../posts/Post";
import { ownProfile } from "../../../services/ownProfile";
import { BottomSheet } from "../../../ui/BottomSheet";
import { formatCirclePostDisplayTime } from "../../../ui/format/formatFollowFeedTime";
import { formatCount } from "../../../ui/format/formatCount";
import { CloseButton } from "../../../ui/CloseButton";
import type { VideoItemController } from "../VideoItemController";
import styles from "./CommentsSheet.module.css";

/**
 * With "work", the author and text of the post stand above the comments. With "input", writing
 * begins at once. With "comments", neither happens.
 */
export type CommentsStart = "work" | "comments" | "input";

interface Props {
  item: VideoItemController;
  start: CommentsStart;
  onDrag: (distance: number) => void;
}

export const CommentsSheet = observer(({ item, start, onDrag }: Props) => {
  // Called on each render, which is fine because only the first call creates and opens a thread;
  // later calls return that one.
  const thread = item.openThread();

  // Starting the draft changes state, so it waits until after rendering. It runs again only if the
  // thread or the start value changes.
  useEffect(() => {
    if (start === "input") thread.draft.write();
  }, [thread, start]);

  return (
    <BottomSheet label="评论" isClear onDrag={onDrag}>
      <div className={styles.sheet}>
        <header className={styles.header}>
          <span className={styles.handle} />
          <h1>
            评论 <span>{formatCount(item.shown.commentCount)}</span>
          </h1>
          <CloseButton size={20} />
        </header>
        <div className={styles.scroller}>
          {start === "work" && <Work post={item.post} />}
          <CommentThread thread={thread} />
        </div>
        <CommentComposer thread={thread} />
      </div>
    </BottomSheet>
  );
});

/**
 * Title and description are left out when empty, and the region is added to the time only if there
 * is one.
 */
const Work = observer(({ post }: { post: Post }) => {
  const { author, userId, title, description, region, publishedAt } = ownProfile.signed(post);
  const time = formatCirclePostDisplayTime(publishedAt);
  return (
    <section className={styles.work}>
      <div className={styles.author}>
        <button type="button" onClick={() => openPersonPage(author)}>
          <CustomAvatar url={author.avatarUrl} name={author.name} size={36} />
          <strong>{author.name}</strong>
        </button>
        <FollowButton userId={userId} name={author.name} />
      </div>
      {title && <h2>{title}</h2>}
      {description && <p>{description}</p>}
      <small>{region ? `${time} IP属地：${region}` : time}</small>
    </section>
  );
});
