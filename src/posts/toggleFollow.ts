/*
 * Switches whether the user follows a person, after a login check and, for unfollowing, a
 * confirmation. Failures end in a toast, so the promise resolves even if nothing changed.
 */
import { session } from "../api/Session";
import { messageOf } from "../api/ApiError";
import { type FollowOptions, follows } from "../api/follow";
import { AnalyticsEventName } from "../services/analytics/AnalyticsEventName";
import { haptics } from "../platform/haptics";
import { CustomSnackBar } from "../ui/CustomSnackBar";
import { UnfollowConfirmDialog } from "../ui/UnfollowConfirmDialog";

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
  // The loaded `isFollowed` may be outdated, so `follows` tells the current state. The dialog, the
  // event and the new value all depend on this one reading, taken before the dialog can delay
  // anything.
  const wasOn = follows.isOn(userId, isFollowed);
  if (wasOn && !(await UnfollowConfirmDialog.show())) return;

  const event = {
    eventName: wasOn ? AnalyticsEventName.unfollow : AnalyticsEventName.follow,
    privateParams: {
      target_user_id: userId,
      target_user_login_name: "",
      target_username: name.trim(),
    },
  };
  try {
    await follows.set(userId, isFollowed, !wasOn, event, options);
  } catch (error) {
    CustomSnackBar.showCenterToast(messageOf(error));
  }
}
