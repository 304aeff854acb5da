import { services } from "../../kernel/ServiceLocator";
import { pages } from "../../kernel/PageStack";
import { AppLinks } from "../../services/AppLinks";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { UrlOpen } from "../../ui/UrlOpen";

/** Opens the link of a message: inside the app if it leads there, else in the browser. */
export async function openMessageLink(text: string): Promise<void> {
  const link = text.trim();
  const page = pages.top;
  if (!link || (await services.find(AppLinks).openAppLink(link)) || pages.top !== page) return;
  const url = normalizeExternalMessageLink(link);
  if (url) UrlOpen.openUrlWithErrorHandling(url);
  else CustomSnackBar.showCenterToast("链接地址无效");
}

/** Editors leave out the scheme. A path of the app is nothing for the browser. */
export function normalizeExternalMessageLink(text: string): string {
  const link = text.trim();
  if (link.startsWith("//")) return `https:${link}`;
  if (!link || link.startsWith("/")) return "";
  return URL.canParse(link) ? link : `https://${link}`;
}
