/*
 * Shows a picture at the address for its shown size, and passes on the address of the whole one
 * too. The key comes from `url`, so a change of key mounts a new `Picture` instead of reusing the
 * state of the former.
 */
import { imageAddress } from "./imageAddress";
import { Picture, type PictureLook } from "./Picture";
import type { ShownSize } from "./ShownSize";
import { stableCacheKey } from "./stableKey";

interface Props extends PictureLook {
  /** A picture's address. Any other text shows the error view. */
  url: string;
  shown: ShownSize;
}

export function CachedImage({ url, shown, ...look }: Props) {
  return (
    <Picture
      key={stableCacheKey(url)}
      src={imageAddress(url, shown)}
      whole={imageAddress(url, "whole")}
      {...look}
    />
  );
}
