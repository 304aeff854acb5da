import { pages } from "../../kernel/PageStack";
import { H5InviteUserCodeCache } from "../../saved/H5InviteUserCodeCache";
import { confirm } from "../../ui/confirm";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { HOME_TAB, MY_TAB } from "../shell/destinations";
import { AppLinkNormalizer } from "./AppLinkNormalizer";
import { navigateToMainTab } from "./navigateToMainTab";
import { publishLocateIn } from "./publishLocate";
import { inviteCodeIn, routeInLink } from "./routeInLink";
import { partsOf, targetOf } from "./targets";

/** What the app's own pages may link to, beside posts and people. */
const ALLOWED = new Set([
  "/about",
  "/my",
  "/my/profile",
  "/drama",
  "/activity-webview",
  "/create",
  "/template-center",
  "/login",
  "/register",
  "/profile",
  "/setting",
  "/market",
  "/search",
  "/notifications",
  "/cart",
  "/check-in",
  "/lottery",
  "/ai-photo",
  "/text-to-video",
  "/scene-painting",
  "/face/market",
  "/privacy_policy",
  "/user_agreement",
]);
const ALLOWED_BELOW = /^\/(video|image)\/./;

/** As `AppLinks.openAppLink`. */
export async function openAppLink(text: string): Promise<boolean> {
  const route = routeInLink(AppLinkNormalizer.normalizeToAppLink(text) ?? text);
  if (!route) return false;
  const { path, query } = partsOf(route);

  const publishLocate = publishLocateIn(path, query);
  if (publishLocate || path === "/home") {
    navigateToMainTab(publishLocate ? MY_TAB : HOME_TAB, { publishLocate });
    return true;
  }
  // The last one who shared is the one who invites; without a code nobody does.
  if (path === "/circle/post") void H5InviteUserCodeCache.setFromH5(inviteCodeIn(query));

  try {
    const isAllowed = ALLOWED.has(path) || ALLOWED_BELOW.test(path);
    const target = await targetOf(path, query);
    if (target) await pages.open(target.location, target.args);
    else if (isAllowed) await pages.open(route);
    else void showRouteError(route);
  } catch (failure) {
    if (path.startsWith("/post/")) void showRouteError(route);
    else
      CustomSnackBar.showCenterToast(failure instanceof Error ? failure.message : "页面打开失败");
  }
  return true;
}

async function showRouteError(route: string): Promise<void> {
  const goHome = await confirm({
    title: "页面访问错误",
    text: [
      "您尝试访问的页面不存在或无法直接访问。",
      `路径: ${route}`,
      "建议:",
      "• 从应用首页开始导航",
      "• 确保链接地址正确",
    ].join("\n"),
    confirmLabel: "返回首页",
    dismissible: false,
  });
  if (goHome) pages.reset("/");
}
