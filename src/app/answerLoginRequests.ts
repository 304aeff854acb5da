import { session } from "../api/Session";
import { pages } from "../kernel/PageStack";
import { CustomSnackBar } from "../ui/CustomSnackBar";

const TOAST_INTERVAL_MS = 6000;
/** Above all that the login page shows. */
const TOAST_PLACE = 0.11;

/** Answers whatever asks for a login: one toast, one login page, however many ask at once. */
export function answerLoginRequests(): void {
  let lastToast = -Infinity;

  session.loginRequests.listen(() => {
    if (pages.currentRoute === "/login") return;
    if (Date.now() - lastToast >= TOAST_INTERVAL_MS) {
      lastToast = Date.now();
      CustomSnackBar.showCenterToast("暂未登录", { verticalFactor: TOAST_PLACE });
    }
    void session.login();
  });

  // A login that ends right after it began is worth a word again.
  session.onPersonChange(() => (lastToast = -Infinity));
}
