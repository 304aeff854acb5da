/*
 * Shows whether a person is followed, and toggles that on a click. The state comes from `follows`,
 * which is given the loaded `isFollowed` along with the id.
 */
import { observer } from "mobx-react-lite";
import { type FollowOptions, follows, isFollowTargetCurrentUser } from "../api/follow";
import styles from "./FollowButton.module.css";
import { type Followable, toggleFollow } from "./toggleFollow";

/** Follows somebody. There is none for oneself. */
export const FollowButton = observer((person: Followable & FollowOptions) => {
  const { userId, isFollowed } = person;
  // This stands before `isOn`, which therefore gets a filled id.
  if (!userId || isFollowTargetCurrentUser(userId)) return null;
  const isOn = follows.isOn(userId, isFollowed);

  // The props are both a `Followable` and `FollowOptions`, hence `person` twice in the click.
  return (
    <button
      type="button"
      className={styles.follow}
      aria-pressed={isOn}
      onClick={() => void toggleFollow(person, person)}
    >
      {isOn ? "已关注" : "关注"}
    </button>
  );
});
