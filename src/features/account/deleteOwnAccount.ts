/*
 * Deletes the user's own account after a question that spells out what would be lost. The points
 * and the membership are looked up first, and a failed lookup changes the wording instead of
 * stopping the deletion. Afterwards a toast tells a certain failure from an outcome that nobody
 * can know.
 */
import { deleteAccount } from "../../api/account";
import { isLost, messageOf } from "../../api/ApiError";
import { session } from "../../api/Session";
import { getAvailableQuotaPoints } from "../../api/getAvailableQuotaPoints";
import { ownMembership } from "../../services/ownMembership";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { decide } from "../../ui/decide";
import { lossOnPages } from "../../ui/form/askToLeave";
import { showLoading } from "../../ui/showLoading";

export async function deleteOwnAccount(): Promise<void> {
  if (!session.requireLogin()) return;
  const endWait = showLoading("请稍候...");
  const goods = await accountLosses().finally(endWait);
  // The requests above may have ended the login.
  if (!session.isAuthenticated) return;
  // Parts that don't apply are false or empty and drop out here, so they leave no blank lines.
  const text = [...goods, lossOnPages(), "提交后将在所有设备上退出登录。"]
    .filter(Boolean)
    .join("\n");
  const question = { title: "确定要注销账号吗？", text, confirmLabel: "确认注销" };
  const decision = await decide(question);
  if (!decision) return;

  const uncover = showLoading("正在提交");
  try {
    await deleteAccount(decision);
  } catch (failure) {
    uncover();
    CustomSnackBar.showCenterToast(explain(failure));
  }
}

async function accountLosses(): Promise<readonly (string | false)[]> {
  // A failed points lookup becomes undefined, which is kept apart from 0. The membership is read
  // from the shared ownMembership below, so its refresh has to end first.
  const [points] = await Promise.all([
    getAvailableQuotaPoints().catch(() => undefined),
    ownMembership.refresh(),
  ]);
  const { isValid, isOfDevice, error, next = ownMembership } = ownMembership;
  const isUntold = error !== undefined || (isOfDevice && !isValid);
  // With 0 points neither list mentions points, since 0 is falsy but not undefined. With 120
  // points and an unknown membership, the first line names the 120 points and the second one the
  // membership.
  const known = [
    points && `${points} 积分`,
    isValid && !isUntold && `有效期至 ${next.formattedExpiryDate} 的会员`,
  ].filter(Boolean);
  const untold = [points === undefined && "积分", isUntold && "会员"].filter(Boolean);
  return [
    known.length > 0 && `你会失去 ${known.join("和")}。`,
    untold.length > 0 && `暂时查不到你的${untold.join("和")}，如果有，也会失去。`,
  ];
}

function explain(failure: unknown): string {
  // If the session has ended by now, the account may be gone, so this must not claim a failure.
  const isUnclear = isLost(failure) || !session.isAuthenticated;
  return isUnclear ? "未能确认是否已注销，请检查网络后重试" : `注销失败：${messageOf(failure)}`;
}
