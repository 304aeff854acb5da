/*
 * Draws the bar at the top of the signed-in person's page: the avatar, which opens its edit page,
 * the points and further actions. During a selection only the avatar stays, so nothing else here
 * can lead away from the page.
 */
import { observer } from "mobx-react-lite";
import { pages } from "../../../kernel/PageStack";
import { CustomAvatar } from "../../../media/CustomAvatar";
import { ownBalance } from "../../../services/ownBalance";
import { AvatarEditPage } from "../edit/AvatarEditPage";
import styles from "../frame/ProfileToolbar.module.css";
import { ToolbarButton } from "../frame/ToolbarButton";
import pointsIcon from "../../../ui/assets/points.svg";
import { formatPoints } from "./formatPoints";
import { MyActions } from "./MyActions";
import type { MyController } from "./MyController";
import { ownFace } from "../../../services/ownFace";

interface Props {
  my: MyController;
  hasBack: boolean;
}

export const MyToolbar = observer(({ my, hasBack }: Props) => {
  // `undefined` until the balance is known, shown as a dash, whereas 0 is shown as a number. The
  // button shortens 12999 to "12K", but its label for screen readers keeps the full number.
  const points = ownBalance.points;
  // Gives a name and picture even before the profile is loaded.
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
          <MyActions />
        </>
      )}
    </div>
  );
});
