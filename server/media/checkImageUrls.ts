import { Refusal } from "../Refusal";
import { ownMedia } from "./ownMedia";

/** Other servers would learn the IP address of everybody who sees their pictures. */
export function checkImageUrls(urls: readonly string[]): void {
  if (!urls.every((url) => ownMedia(url))) throw new Refusal(400, "图片地址无效");
}
