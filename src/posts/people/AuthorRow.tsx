/*
 * Shows the head of a post: the author's picture, name and publishing time in one button that
 * opens the author's page, with a follow button beside it. The post first goes through
 * `ownProfile.signed`, and the whole row reads only that result.
 */
import { observer } from "mobx-react-lite";
import { CustomAvatar } from "../../media/CustomAvatar";
import { FollowButton } from "./FollowButton";
import { openPersonPage } from "./openPersonPage";
import type { Post } from "../Post";
import { TRY_LATER } from "../tellFailure";
import { ownProfile } from "../../services/ownProfile";
import { formatCirclePostDisplayTime } from "../../ui/format/formatFollowFeedTime";
import { UsernameDisplay } from "../../ui/format/UsernameDisplay";
import styles from "./AuthorRow.module.css";

export const AuthorRow = observer(({ post }: { post: Post }) => {
  // The follow button works by `userId`, the page by `author.id`. Without the first the follow
  // button isn't drawn, and without the second a tap on the author does nothing.
  const { userId, author, publishedAt } = ownProfile.signed(post);
  return (
    <header className={styles.row}>
      <button type="button" className={styles.author} onClick={() => openPersonPage(author)}>
        <CustomAvatar url={author.avatarUrl} name={author.name} size={36} />
        <span>
          <strong>{UsernameDisplay.toFriendlyUsername(author.name)}</strong>
          <time>{formatCirclePostDisplayTime(publishedAt)}</time>
        </span>
      </button>
      <FollowButton userId={userId} name={author.name} failureText={TRY_LATER} />
    </header>
  );
});
