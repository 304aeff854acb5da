import { services } from "../../kernel/ServiceLocator";
import { pages } from "../../kernel/PageStack";
import { AppLinks } from "../../services/AppLinks";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { UrlOpen } from "../../ui/UrlOpen";

export async function openMessageLink(text: string): Promise<void> {
  const link = text.trim();
  const page = pages.top;
  if (!link || (await services.find(AppLinks).openAppLink(link)) || pages.top !== page) return;
  const url = normalizeExternalMessageLink(link);
  if (url) UrlOpen.openUrlWithErrorHandling(url);
  else CustomSnackBar.showCenterToast("链接地址无效");
}

/** Returns an empty text for a path within the app. */
export function normalizeExternalMessageLink(text: string): string {
  const link = text.trim();
  if (link.startsWith("//")) return `https:${link}`;
  if (!link || link.startsWith("/")) return "";
  return URL.canParse(link) ? link : `https://${link}`;
}
