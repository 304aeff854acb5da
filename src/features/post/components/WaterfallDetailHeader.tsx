import { CustomAvatar } from "../../../media/CustomAvatar";
import { FollowButton } from "../../../posts/FollowButton";
import { openPersonPage } from "../../../posts/openPersonPage";
import type { WaterfallItem } from "../../../posts/WaterfallItem";
import { UsernameDisplay } from "../../../ui/format/UsernameDisplay";
import styles from "./WaterfallDetailHeader.module.css";

/** Who published the post. */
export function WaterfallDetailHeader({ item }: { item: WaterfallItem }) {
  const { userId, author, avatar, isFollowed } = item;
  return (
    <header className={styles.header}>
      <button type="button" className={styles.author} onClick={() => openPersonPage(userId)}>
        <CustomAvatar url={avatar} name={author} size={40} />
        <span>{UsernameDisplay.toFriendlyUsername(author)}</span>
      </button>
      <FollowButton userId={userId} name={author} isFollowed={isFollowed} />
    </header>
  );
}
