import type { ImageCache } from "./imageCaches";
import { imageAddress } from "./imageAddress";
import { Picture, type PictureLook } from "./Picture";
import type { ShownSize } from "./ShownSize";
import { stableCacheKey } from "./stableKey";

interface Props extends PictureLook {
  /** A text from anywhere: only pictures on the web and the app's own are shown. */
  url: string;
  shown: ShownSize;
  cache?: ImageCache;
}

/** A picture from the web, downloaded once. Without a size of its own it fills its place. */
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
