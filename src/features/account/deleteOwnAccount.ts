import { deleteAccount } from "../../api/account";
import { messageOf, NetworkError } from "../../api/ApiError";
import { session } from "../../api/Session";
import { pages } from "../../kernel/PageStack";
import { confirm } from "../../ui/confirm";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { showLoading } from "../../ui/showLoading";

const QUESTION = {
  title: "确定要注销账号吗？",
  text: "提交后将在所有设备上退出登录",
  confirmLabel: "确认注销",
};

/** Asks once. Then the account is signed out everywhere. */
export async function deleteOwnAccount(): Promise<void> {
  if (!session.requireLogin() || !(await confirm(QUESTION))) return;
  const uncover = showLoading("正在提交");
  try {
    await deleteAccount();
  } catch (failure) {
    uncover();
    return CustomSnackBar.showCenterToast(explain(failure));
  }
  CustomSnackBar.showCenterToast("注销申请已提交，我们将在15个工作日内完成处理。");
  void session.logout();
  pages.reset("/home");
}

/** A done deletion ends the login, even when its answer is lost: the next try may then find none. */
function explain(failure: unknown): string {
  const isUnclear = failure instanceof NetworkError || !session.isAuthenticated;
  return isUnclear ? "未能确认是否已注销，请检查网络后重试" : `注销失败：${messageOf(failure)}`;
}
