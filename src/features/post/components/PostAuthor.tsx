/*
 * Draws the author's button, which opens their page, beside a follow button.
 */
import { observer } from "mobx-react-lite";
import { CustomAvatar } from "../../../media/CustomAvatar";
import { FollowButton } from "../../../posts/people/FollowButton";
import { openPersonPage } from "../../../posts/people/openPersonPage";
import type { Post } from "../../../posts/Post";
import { ownProfile } from "../../../services/ownProfile";
import { formatCirclePostDisplayTime } from "../../../ui/format/formatFollowFeedTime";
import { UsernameDisplay } from "../../../ui/format/UsernameDisplay";
import styles from "./PostAuthor.module.css";

/** Who published the post, and when. */
export const PostAuthor = observer(({ post }: { post: Post }) => {
  // Name, avatar, follow state and time all come from what `signed` returns, not straight from the
  // post, so the header shows one consistent version. As an observer it redraws when observable
  // data read here changes. `secondDiff` goes along with the publishing time to the formatter.
  const { userId, author, publishedAt, secondDiff } = ownProfile.signed(post);
  const { name, avatarUrl, isFollowed } = author;
  return (
    <header className={styles.header}>
      <button type="button" className={styles.author} onClick={() => openPersonPage(author)}>
        <CustomAvatar url={avatarUrl} name={name} size={40} />
        <span>
          {UsernameDisplay.toFriendlyUsername(name)}
          <small>{formatCirclePostDisplayTime(publishedAt, secondDiff)}</small>
        </span>
      </button>
      <FollowButton userId={userId} name={name} isFollowed={isFollowed} />
    </header>
  );
});
