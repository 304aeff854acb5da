/*
 * Shows a post's author above the post, with a button that opens their page and another to follow
 * them.
 */
import { CustomAvatar } from "../../../media/CustomAvatar";
import { FollowButton } from "../../../posts/FollowButton";
import { openPersonPage } from "../../../posts/openPersonPage";
import type { Post } from "../../../posts/Post";
import { UsernameDisplay } from "../../../ui/format/UsernameDisplay";
import styles from "./WaterfallDetailHeader.module.css";

/** Who published the post. */
export function WaterfallDetailHeader({ item }: { item: Post }) {
  // The user id comes from the post itself, while the name, avatar and follow state come from its
  // author object. Both buttons use the same id.
  const { userId } = item;
  const { name, avatarUrl, isFollowed } = item.author;
  return (
    <header className={styles.header}>
      <button type="button" className={styles.author} onClick={() => openPersonPage(userId)}>
        <CustomAvatar url={avatarUrl} name={name} size={40} />
        <span>{UsernameDisplay.toFriendlyUsername(name)}</span>
      </button>
      <FollowButton userId={userId} name={name} isFollowed={isFollowed} />
    </header>
  );
}
