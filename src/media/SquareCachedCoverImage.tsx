/*
 * Shows a cached picture as a square without fading, using `side` both for the box and for the
 * size to load.
 */
import { type ComponentProps } from "react";
import { CachedImage } from "./CachedImage";
import { square } from "./ShownSize";

interface Props extends Pick<
  ComponentProps<typeof CachedImage>,
  "url" | "alt" | "placeholder" | "errorView" | "loading"
> {
  side: number;
}

export function SquareCachedCoverImage({ side, ...image }: Props) {
  return <CachedImage {...image} shown={square(side)} width={side} height={side} fade={false} />;
}
