import { isNetworkImageUrl } from "./imageAddress";

/** Loads pictures one after the other, ahead of the views that will show them. */
export async function precacheImages(urls: readonly string[]): Promise<void> {
  for (const url of urls.filter(isNetworkImageUrl)) {
    const image = new Image();
    image.src = url.trim();
    await image.decode().catch(() => {});
  }
}
