import { observer } from "mobx-react-lite";
import { pages } from "../../../kernel/PageStack";
import { CustomAvatar } from "../../../media/CustomAvatar";
import { haptics } from "../../../platform/haptics";
import { appUser } from "../../../services/appUser";
import { ownBalance } from "../../../services/ownBalance";
import { ownProfile } from "../../../services/ownProfile";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import type { IconName } from "../../../ui/Icon";
import { AvatarEditPage } from "../edit/AvatarEditPage";
import styles from "../frame/ProfileToolbar.module.css";
import { shareProfile } from "../frame/shareProfile";
import { ToolbarButton } from "../frame/ToolbarButton";
import pointsIcon from "../../../ui/assets/points.svg";
import { formatPoints } from "./formatPoints";
import type { MyController } from "./MyController";
import { ownFace } from "../../../services/ownFace";

const ACTIONS: readonly { icon: IconName; label: string; onTap: () => void }[] = [
  { icon: "support", label: "客服与反馈", onTap: () => void pages.open("/feedback") },
  { icon: "share", label: "分享主页", onTap: () => void shareMyProfile() },
  { icon: "settings", label: "设置", onTap: () => void pages.open("/setting") },
];

interface Props {
  my: MyController;
  hasBack: boolean;
}

export const MyToolbar = observer(({ my, hasBack }: Props) => {
  const points = ownBalance.points;
  const { name, avatarUrl } = ownFace();
  return (
    <div className={styles.bar}>
      <button
        type="button"
        className={styles.avatar}
        aria-label="更换头像"
        onClick={() => void pages.openPage(<AvatarEditPage />)}
      >
        <CustomAvatar url={avatarUrl} name={name} size={60} backgroundColor="var(--accent)" />
      </button>
      {!my.selection.isOn && (
        <>
          {hasBack && <ToolbarButton icon="back" label="返回" onTap={() => void pages.back()} />}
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
          {ACTIONS.map((action) => (
            <ToolbarButton key={action.label} {...action} />
          ))}
        </>
      )}
    </div>
  );
});

async function shareMyProfile(): Promise<void> {
  haptics.light();
  const { id = appUser.id, name, bio, avatarUrl } = ownProfile.current ?? {};
  if (!id) return CustomSnackBar.showCenterToast("未获取到用户信息，请稍后再试");
  await shareProfile({ id, name, bio, avatarUrl });
}
