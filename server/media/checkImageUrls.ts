import { Refusal } from "../Refusal";
import { ownMedia } from "./ownMedia";

/** Any other address would learn from whoever looks at it where they are. */
export function checkImageUrls(urls: readonly string[]): void {
  if (!urls.every((url) => ownMedia(url))) throw new Refusal(400, "图片地址无效");
}
