import { observer } from "mobx-react-lite";
import { type FollowOptions, follows, isFollowTargetCurrentUser } from "../../api/follow";
import { tapGuard } from "../../kernel/TapGuard";
import styles from "./FollowButton.module.css";
import { type Followable, toggleFollow } from "./toggleFollow";

interface Props extends Followable, FollowOptions {
  /** They follow the signed-in person. */
  isFan?: boolean | undefined;
  /** What it says until they are followed. */
  invitation?: string;
  /** Once they are followed, it only says so. */
  isFinal?: boolean;
  /** Says how it went. */
  isAnnounced?: boolean;
  /** In place of the usual words for a failure. */
  failureText?: string;
  /** For a place that asks something else than usual. */
  onToggle?: (() => void) | undefined;
}

/** Follows somebody. There is none for oneself. */
export const FollowButton = observer((person: Props) => {
  const { userId, isFinal = false, onToggle = () => void toggleFollow(person, person) } = person;
  if (!userId || isFollowTargetCurrentUser(userId)) return null;
  const isOn = follows.isOn(userId);

  return (
    <button
      type="button"
      className={styles.follow}
      aria-pressed={isOn}
      disabled={isFinal && isOn}
      // The second tap of a hasty finger wants nothing else than the first, and isn't meant for whoever has
      // moved there.
      onClick={({ detail }) => detail < 2 && !(isOn && tapGuard.isHasty) && onToggle()}
    >
      {labelFor(isOn, person)}
    </button>
  );
});

function labelFor(isOn: boolean, { isFan, invitation = "关注" }: Props): string {
  if (isFan) return isOn ? "互相关注" : "回关";
  return isOn ? "已关注" : invitation;
}
