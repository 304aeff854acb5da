/*
 * Blocks a person after a login check and a question, then tells the rest of the app. It resolves
 * to true only if the server call went through.
 */
import { session } from "../../api/Session";
import { blockUser } from "../../api/account";
import { follows } from "../../api/follow";
import { confirm } from "../../ui/confirm";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { lostPeople } from "./lostPeople";

const QUESTION = {
  title: "拉黑用户",
  text: "拉黑后将不再看到该用户发布的内容\n是否拉黑?",
  confirmLabel: "确定",
};

export async function blockPerson(
  userId: string,
  words?: Partial<typeof QUESTION>,
): Promise<boolean> {
  if (!userId) {
    CustomSnackBar.showCenterToast("无法获取用户信息");
    return false;
  }
  // Each given word replaces its own default: a caller that passes only `title` keeps the usual
  // text and button.
  if (!session.requireLogin() || !(await confirm({ ...QUESTION, ...words }))) return false;
  const learn = follows.ask();
  try {
    await blockUser(userId);
  } catch {
    CustomSnackBar.showCenterToast("拉黑失败，请稍后重试");
    return false;
  }
  // Only a successful block gets here, so a failed one leaves the known follow state as it was.
  learn([[userId, false]]);
  lostPeople.send(userId);
  CustomSnackBar.showCenterToast("已拉黑该用户");
  return true;
}
