import { UrlOpen } from "../../ui/UrlOpen";

/** The phones' app stores. */
const STORES = ["market:", "appmarket:", "itms-apps:"];

/** A package is installed on trust, so it comes over a safe line or from a store. */
export function openPackage(url: string): boolean {
  const scheme = URL.canParse(url) ? new URL(url).protocol : "";
  if (scheme === "https:") return UrlOpen.openUrl(url);
  if (!STORES.includes(scheme)) return false;
  window.location.assign(url);
  return true;
}
