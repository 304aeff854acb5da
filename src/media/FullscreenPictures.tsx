/*
 * Opens an overlay to page through pictures given by their addresses. The current index lives
 * here, and each turn is also passed to the caller's `onTurn`, so the strip below can follow. A
 * single tap closes the overlay.
 */
import { useState } from "react";
import { pages } from "../kernel/PageStack";
import { CloseButton } from "../ui/CloseButton";
import { FullscreenGallery } from "./FullscreenGallery";
import styles from "./FullscreenImageViewer.module.css";
import type { StripControl } from "./PictureStrip";
import type { GalleryMotions } from "./ZoomablePicture";

interface Props extends StripControl {
  urls: readonly string[];
  /**
   * Counted from 0, and read only when the overlay is mounted.
   */
  start: number;
}

export function openFullscreenPictures(props: Props): void {
  void pages.openOverlay(<FullscreenPictures {...props} />);
}

function FullscreenPictures({ urls, start, tileAt, onTurn }: Props) {
  // Created once and kept for the overlay's whole life, since a new map on each render would lose
  // the motions of the pictures.
  const [motions] = useState<GalleryMotions>(() => new Map());
  const [index, setIndex] = useState(start);

  function turn(next: number) {
    setIndex(next);
    onTurn(next);
  }

  // The counter adds 1 to the index, so the first of three shows "1/3". A single picture has none.
  return (
    <FullscreenGallery
      pictures={urls.map((source) => ({ source }))}
      index={index}
      onTurn={turn}
      tileAt={tileAt}
      closingTaps={1}
      motions={motions}
      bars={
        <div className={styles.bar}>
          <CloseButton />
          {urls.length > 1 && (
            <span className={styles.count}>
              {index + 1}/{urls.length}
            </span>
          )}
        </div>
      }
    />
  );
}
