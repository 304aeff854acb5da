import { Refusal } from "../Refusal";

/** Refuses addresses that a viewer's app should never open as a picture. */
export function checkImageUrls(urls: readonly string[]): void {
  if (!urls.every((url) => /^(https?:\/)?\/[^/\\]/.test(url)))
    throw new Refusal(400, "图片地址无效");
}
