import { type ComponentProps } from "react";
import { CachedImage } from "./CachedImage";

interface Props extends Pick<
  ComponentProps<typeof CachedImage>,
  "url" | "alt" | "placeholder" | "errorView" | "loading"
> {
  /** In pixels, or any length of CSS but a percentage. */
  side: number | string;
}

/** A square that the picture covers. */
export function SquareCachedCoverImage({ side, ...image }: Props) {
  return <CachedImage {...image} width={side} height={side} fade={false} />;
}
