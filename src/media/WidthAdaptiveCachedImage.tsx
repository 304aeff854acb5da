import { type ComponentProps } from "react";
import { CachedImage } from "./CachedImage";

interface Props extends Pick<
  ComponentProps<typeof CachedImage>,
  "url" | "alt" | "placeholder" | "errorView" | "loading" | "aspectRatio"
> {
  maxWidth: number | string;
  /** Receives the picture's own size, once it is there. */
  onImageBuilt?: (size: { width: number; height: number }) => void;
}

/** A picture of a given width whose height follows its shape. */
export function WidthAdaptiveCachedImage({ maxWidth, onImageBuilt, ...image }: Props) {
  return <CachedImage {...image} width={maxWidth} fade={false} onLoad={onImageBuilt} />;
}
