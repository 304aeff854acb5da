/*
 * Shows the person's avatar next to buttons for going back and for the controller's `share`. The
 * person is read during rendering, so the observer draws the bar again when that observable data
 * changes.
 */
import { observer } from "mobx-react-lite";
import { pages } from "../../../kernel/PageStack";
import { CustomAvatar } from "../../../media/CustomAvatar";
import styles from "../frame/ProfileToolbar.module.css";
import { ToolbarButton } from "../frame/ToolbarButton";
import type { OtherPersonHomeController } from "./OtherPersonHomeController";
import { openProfilePicture } from "./openProfilePicture";

export const OtherPersonToolbar = observer(({ home }: { home: OtherPersonHomeController }) => {
  const { name, avatarUrl = "" } = home.person;
  // The avatar's `img` is looked up at the moment of the tap. It is null if the avatar shows no
  // image, which `openProfilePicture` accepts.
  return (
    <div className={styles.bar}>
      <button
        type="button"
        className={styles.avatar}
        aria-label="查看头像"
        onClick={({ currentTarget }) =>
          openProfilePicture("profile_avatar", avatarUrl, currentTarget.querySelector("img"))
        }
      >
        {/* Without a name, the avatar shows no initial. */}
        <CustomAvatar url={avatarUrl} name={name || " "} size={60} />
      </button>
      <ToolbarButton icon="back" label="返回" onTap={() => void pages.back()} />
      <span className={styles.space} />
      <ToolbarButton icon="more" label="更多" onTap={() => void home.share()} />
    </div>
  );
});
