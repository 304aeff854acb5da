/*
 * Opens the link of a message, first as an app link and otherwise as a URL, with a toast if it is
 * no valid URL.
 */
import { services } from "../../kernel/ServiceLocator";
import { pages } from "../../kernel/PageStack";
import { AppLinks } from "../../services/AppLinks";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { UrlOpen } from "../../ui/UrlOpen";

/** Matches where the scheme is missing in "nimbo.test/a" and "//nimbo.test/a". */
const WITHOUT_SCHEME = /^(\/\/|(?=[^\s/:?#]+\.[^\s/:?#]+(:\d+)?([/?#]|$)))/;

export async function openMessageLink(text: string): Promise<void> {
  const link = completeLink(text);
  // Remembered because the app link is awaited: if the person has moved to another page by then,
  // nothing more opens.
  const page = pages.top;
  if (!link || (await services.find(AppLinks).openAppLink(link)) || pages.top !== page) return;
  if (URL.canParse(link)) UrlOpen.openUrlWithErrorHandling(link);
  else CustomSnackBar.showCenterToast("链接地址无效");
}

/**
 * Trimming comes first, since the pattern only matches at the very start.
 */
export const completeLink = (text: string) => text.trim().replace(WITHOUT_SCHEME, "https://");
