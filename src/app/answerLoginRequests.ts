import { session } from "../api/Session";
import { now } from "../kernel/clock";
import { pages } from "../kernel/PageStack";
import { AT_TOP, CustomSnackBar } from "../ui/CustomSnackBar";

const TOAST_INTERVAL_MS = 6000;

/**
 * Opens the login page when a request needs a login. Requests that fail together open it once, with one
 * toast.
 */
export function answerLoginRequests(): void {
  let lastToast = -Infinity;

  session.loginRequests.listen(() => {
    if (pages.currentRoute === "/login") return;
    if (now() - lastToast >= TOAST_INTERVAL_MS) {
      lastToast = now();
      CustomSnackBar.showCenterToast("暂未登录", AT_TOP);
    }
    void session.login();
  });

  session.deletions.listen(() => {
    CustomSnackBar.showCenterToast("注销申请已提交，我们将在15个工作日内完成处理。");
    pages.reset("/home");
  });

  // After a change of user, a new login request shows its toast again at once.
  session.onPersonChange(() => (lastToast = -Infinity));
}
