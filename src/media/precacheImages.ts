import { pause } from "../kernel/pause";
import { imageAddress, isNetworkImageUrl } from "./imageAddress";
import type { ShownSize } from "./ShownSize";

/** After this time the caller goes on, and the remaining pictures load all at once. */
const LONGEST_MS = 4000;

export async function precacheImages(urls: readonly string[], shown: ShownSize): Promise<void> {
  const end = pause(LONGEST_MS);
  for (const url of urls.filter(isNetworkImageUrl)) {
    const image = new Image();
    image.src = imageAddress(url, shown) ?? "";
    await Promise.race([image.decode().catch(() => {}), end]);
  }
}
