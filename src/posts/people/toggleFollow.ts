/*
 * Follows or unfollows a person and tells how it went. `toggleFollow` checks the login, reads the
 * current state, asks before an unfollow and then requests the opposite state. `announceFollow`
 * takes the wanted state as given and neither checks the login nor asks, so that is up to its
 * caller.
 */
import { session } from "../../api/Session";
import { follows } from "../../api/follow";
import { haptics } from "../../platform/haptics";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { UnfollowConfirmDialog } from "../../ui/UnfollowConfirmDialog";
import { tellFailure } from "../tellFailure";

export interface Followable {
  readonly userId: string;
  readonly name: string;
}

interface Options {
  /** Whether a success also shows a toast. */
  isAnnounced?: boolean | undefined;
  /**
   * Used only without `isAnnounced`, since `announceFollow` has its own texts.
   */
  failureText?: string;
}

export async function toggleFollow(
  person: Followable,
  { isAnnounced = false, failureText = "操作失败，请重试" }: Options = {},
): Promise<void> {
  if (!session.requireLogin()) return;
  haptics.light();
  // Read before the dialog opens, so the request matches what the person was asked: if it was on,
  // the request is to turn it off.
  const wasOn = follows.isOn(person.userId);
  if (wasOn && !(await UnfollowConfirmDialog.show())) return;
  if (isAnnounced) return announceFollow(person, !wasOn);
  await setFollowed(person, !wasOn).catch((error) => tellFailure(error, failureText));
}

export async function announceFollow(person: Followable, on: boolean): Promise<void> {
  try {
    await setFollowed(person, on);
    CustomSnackBar.showCenterToast(on ? "关注成功" : "已取消关注");
  } catch {
    CustomSnackBar.showCenterToast(on ? "关注失败，请重试" : "取消关注失败，请重试");
  }
}

/**
 * Lets a failure through, so each caller has to catch it.
 */
function setFollowed({ userId, name }: Followable, on: boolean): Promise<boolean> {
  return follows.set(userId, on, {
    eventName: on ? "follow" : "unfollow",
    privateParams: {
      target_user_id: userId,
      target_user_login_name: "",
      target_username: name.trim(),
    },
  });
}
