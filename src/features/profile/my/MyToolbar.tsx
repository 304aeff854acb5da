import { observer } from "mobx-react-lite";
import { pages } from "../../../kernel/PageStack";
import { CustomAvatar } from "../../../media/CustomAvatar";
import { Icon, type IconName } from "../../../ui/Icon";
import { AvatarEditPage } from "../edit/AvatarEditPage";
import styles from "../shared/ProfileToolbar.module.css";
import pointsIcon from "./assets/points.svg";
import { formatPoints } from "./formatCounts";
import type { MyController } from "./MyController";
import { ownFace } from "./ownFace";
import { shareMyProfile } from "./shareMyProfile";

const ACTIONS: readonly { icon: IconName; label: string; take: () => void }[] = [
  { icon: "support", label: "客服与反馈", take: () => void pages.open("/feedback") },
  { icon: "share", label: "分享主页", take: () => void shareMyProfile() },
  { icon: "settings", label: "设置", take: () => void pages.open("/setting") },
];

interface Props {
  my: MyController;
  hasBack: boolean;
}

/** The avatar begins beside the name and, as the header goes, finds its place here. */
export const MyToolbar = observer(({ my, hasBack }: Props) => {
  const { points } = my;
  const { name, avatarUrl } = ownFace();
  return (
    <div className={styles.bar}>
      <button
        type="button"
        className={styles.avatar}
        aria-label="更换头像"
        onClick={() => void pages.openPage(<AvatarEditPage />)}
      >
        <CustomAvatar url={avatarUrl} name={name} size={60} />
      </button>
      {!my.isSelecting && (
        <>
          {hasBack && (
            <button
              type="button"
              className={styles.action}
              aria-label="返回"
              onClick={() => void pages.back()}
            >
              <Icon name="back" />
            </button>
          )}
          <button
            type="button"
            className={styles.points}
            aria-label={`积分 ${points ?? ""}`}
            onClick={() => void pages.open("/recharge/center")}
          >
            <img src={pointsIcon} alt="" width={18} height={18} />
            {points === undefined ? "–" : formatPoints(points)}
          </button>
          <span className={styles.space} />
          {ACTIONS.map(({ icon, label, take }) => (
            <button
              key={label}
              type="button"
              className={styles.action}
              aria-label={label}
              onClick={take}
            >
              <Icon name={icon} size={22} />
            </button>
          ))}
        </>
      )}
    </div>
  );
});
