/*
 * Opens a link from the app's own pages and tells the user if that fails. A missing target, or a
 * failure under "/post/", brings up a dialog that offers the way home, and other failures a toast.
 */
import { HOME_TAB, homePage } from "../../services/homePage";
import type { Target } from "../../kernel/Destination";
import { pages } from "../../kernel/PageStack";
import { confirm } from "../../ui/confirm";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { AppLinkNormalizer } from "./AppLinkNormalizer";
import { findTarget } from "./findTarget";
import { navigateToMainTab } from "./navigateToMainTab";
import { routeInLink } from "./routeInLink";

/**
 * False means that the text holds no route of the app. True also covers links that failed or whose
 * page was left.
 */
export async function openAppLink(text: string, page = pages.topPage): Promise<boolean> {
  const route = routeInLink(AppLinkNormalizer.normalizeToAppLink(text) ?? text);
  if (!route) return false;
  try {
    const target = await findTarget(route, "app");
    // Finding the target can take a request, and by then the user may be on another page, which
    // must not be covered.
    if (pages.topPage !== page) return true;
    if (!target) void showRouteError(route);
    else if (target.location === "/home") showHome(target);
    else await pages.open(target.location, target.args);
  } catch (failure) {
    if (route.startsWith("/post/")) void showRouteError(route);
    else
      CustomSnackBar.showCenterToast(failure instanceof Error ? failure.message : "页面打开失败");
  }
  return true;
}

function showHome({ args }: Target): void {
  const { selectedIndex = HOME_TAB, tabArguments } = homePage.given({ arguments: args }) ?? {};
  navigateToMainTab(selectedIndex, tabArguments);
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
  if (goHome) navigateToMainTab(HOME_TAB);
}
