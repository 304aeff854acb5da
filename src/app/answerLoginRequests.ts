/*
 * Answers the session's requests for a login with a toast and the login itself, and confirms a
 * requested deletion before going to the home page.
 */
import { session } from "../api/Session";
import { now } from "../kernel/clock";
import { pages } from "../kernel/PageStack";
import { AT_TOP, CustomSnackBar } from "../ui/CustomSnackBar";

const TOAST_INTERVAL_MS = 6000;

export function answerLoginRequests(): void {
  // Minus infinity lets the next toast through whatever the clock reads, so a change of person
  // ends the wait.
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

  session.onPersonChange(() => (lastToast = -Infinity));
}
