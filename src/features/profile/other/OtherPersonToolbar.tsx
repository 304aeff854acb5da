import { observer } from "mobx-react-lite";
import { pages } from "../../../kernel/PageStack";
import { CustomAvatar } from "../../../media/CustomAvatar";
import { Icon } from "../../../ui/Icon";
import styles from "../shared/ProfileToolbar.module.css";
import type { OtherPersonHomeController } from "./OtherPersonHomeController";
import { openProfilePicture } from "./openProfilePicture";

export const OtherPersonToolbar = observer(({ home }: { home: OtherPersonHomeController }) => {
  // Until the name is known, the disc stays blank.
  const { name = " ", avatarUrl = "" } = home.profile ?? {};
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
        <CustomAvatar url={avatarUrl} name={name} size={60} />
      </button>
      <button
        type="button"
        className={styles.action}
        aria-label="返回"
        onClick={() => void pages.back()}
      >
        <Icon name="back" />
      </button>
      <span className={styles.space} />
      <button
        type="button"
        className={styles.action}
        aria-label="更多"
        onClick={() => void home.share()}
      >
        <Icon name="more" />
      </button>
    </div>
  );
});
