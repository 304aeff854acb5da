import { observer } from "mobx-react-lite";
import { follows } from "../../api/follow";
import { isMe } from "../../api/isMe";
import { tapGuard } from "../../kernel/TapGuard";
import styles from "./FollowButton.module.css";
import { type Followable, toggleFollow } from "./toggleFollow";

interface Props extends Followable {
  isFan?: boolean | undefined;
  invitation?: string;
  /** Whether the button is disabled once the person is followed, so that it can't unfollow them. */
  isFinal?: boolean;
  isAnnounced?: boolean;
  failureText?: string;
  /** Whether it is filled until the person is followed, for a place on a picture or a video. */
  isFilled?: boolean;
  onToggle?: (() => void) | undefined;
}

export const FollowButton = observer((person: Props) => {
  const { userId, isFinal = false, onToggle = () => void toggleFollow(person, person) } = person;
  if (!userId || isMe(userId)) return null;
  const isOn = follows.isOn(userId);

  return (
    <button
      type="button"
      className={person.isFilled ? styles.filled : styles.follow}
      aria-pressed={isOn}
      disabled={isFinal && isOn}
      // Ignores the second click of a double click, and a hasty tap that would unfollow the person.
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
