/*
 * Shows who wrote a post and when, beside a button to follow the author. Everything comes from the
 * post; the row holds no state.
 */
import { CustomAvatar } from "../../../media/CustomAvatar";
import { FollowButton } from "../../../posts/FollowButton";
import { openPersonPage } from "../../../posts/openPersonPage";
import type { Post } from "../../../posts/Post";
import { formatCirclePostDisplayTime } from "../../../ui/format/formatFollowFeedTime";
import { UsernameDisplay } from "../../../ui/format/UsernameDisplay";
import styles from "./AuthorRow.module.css";

/**
 * FollowButton stands beside the author button, not in it, since HTML allows no button within a
 * button. The shortened name is for display: the avatar and FollowButton get author.name as it is.
 */
export function AuthorRow({ post: { userId, author, createdAt } }: { post: Post }) {
  return (
    <header className={styles.row}>
      <button type="button" className={styles.author} onClick={() => openPersonPage(userId)}>
        <CustomAvatar url={author.avatarUrl} name={author.name} size={36} />
        <span>
          <strong>{UsernameDisplay.toFriendlyUsername(author.name)}</strong>
          <time>{formatCirclePostDisplayTime(createdAt)}</time>
        </span>
      </button>
      <FollowButton userId={userId} name={author.name} isFollowed={author.isFollowed} />
    </header>
  );
}
