/*
 * Shows a picture in a tile, which becomes a button that opens the picture fullscreen if
 * `enableFullscreen` is set.
 */
import type { MouseEvent } from "react";
import { openFullscreenImage } from "./FullscreenImageViewer";
import styles from "./ImageViewer.module.css";
import type { PictureSource } from "./ownFile";
import type { PictureLook } from "./Picture";
import type { ShownSize } from "./ShownSize";
import { UniversalImage } from "./UniversalImage";

interface Props extends PictureSource, Omit<PictureLook, "aspectRatio"> {
  shown: ShownSize;
  borderRadius?: number | string;
  enableFullscreen?: boolean;
}

export function ImageViewer({ borderRadius, enableFullscreen = false, ...props }: Props) {
  // The tile takes the size, so `picture` carries none and `Picture` fills the tile with 100% both
  // ways.
  const { width = "100%", height = "100%", ...picture } = props;
  const { source, isOwn, alt } = picture;
  const image = <UniversalImage {...picture} />;
  const look = { className: styles.tile, style: { width, height, borderRadius } };
  if (!enableFullscreen) return <span {...look}>{image}</span>;

  function open({ currentTarget }: MouseEvent) {
    // The `img` is looked up on each tap, since `Picture` may replace it; it is null while none is
    // rendered.
    void openFullscreenImage({ source, isOwn, tile: currentTarget.querySelector("img") });
  }

  return (
    <button type="button" {...look} aria-label={`查看大图 ${alt ?? ""}`.trim()} onClick={open}>
      {image}
    </button>
  );
}
