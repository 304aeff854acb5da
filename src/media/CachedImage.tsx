import type { ImageCache } from "./imageCaches";
import { imageAddress } from "./imageAddress";
import { Picture, type PictureLook } from "./Picture";
import type { ShownSize } from "./ShownSize";
import { stableCacheKey } from "./stableKey";

interface Props extends PictureLook {
  /** May be any text: only addresses on the web and pictures built into the app are loaded. */
  url: string;
  shown: ShownSize;
  cache?: ImageCache;
}

/** Shows a picture from the web, which the service worker caches. Without a size it fills its parent. */
export function CachedImage({ url, shown, cache, ...look }: Props) {
  return (
    <Picture
      key={stableCacheKey(url)}
      src={imageAddress(url, shown, cache)}
      whole={imageAddress(url, "whole", cache)}
      {...look}
    />
  );
}
