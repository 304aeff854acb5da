import { session } from "../../api/Session";
import { messageOf } from "../../api/ApiError";
import { type FollowOptions, follows } from "../../api/follow";
import { AnalyticsEventName } from "../../services/analytics/AnalyticsEventName";
import { haptics } from "../../platform/haptics";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { UnfollowConfirmDialog } from "../../ui/UnfollowConfirmDialog";

export interface Followable {
  readonly userId: string;
  readonly name: string;
  /** As it was loaded. */
  readonly isFollowed: boolean;
}

/** Follows somebody or, once the person has confirmed, no longer does. */
export async function toggleFollow(
  { userId, name, isFollowed }: Followable,
  options: FollowOptions = {},
): Promise<void> {
  if (!session.requireLogin()) return;
  haptics.light();
  const wasOn = follows.isOn(userId, isFollowed);
  if (wasOn && !(await UnfollowConfirmDialog.show())) return;
  try {
    await setFollowed({ userId, name, isFollowed }, !wasOn, options);
  } catch (error) {
    CustomSnackBar.showCenterToast(messageOf(error));
  }
}

/** Gives the state that the server settled on. Rejects when the change failed and was undone. */
export function setFollowed(
  { userId, name, isFollowed }: Followable,
  on: boolean,
  options?: FollowOptions,
): Promise<boolean> {
  const event = {
    eventName: on ? AnalyticsEventName.follow : AnalyticsEventName.unfollow,
    privateParams: {
      target_user_id: userId,
      target_user_login_name: "",
      target_username: name.trim(),
    },
  };
  return follows.set(userId, isFollowed, on, event, options);
}
