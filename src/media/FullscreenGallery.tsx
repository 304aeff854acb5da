/*
 * Shows one of several pictures in fullscreen and joins the gestures around it: paging, dragging
 * away, tapping to close and holding to save. The caller owns `index` and `motions`; a turn is
 * only reported through `onTurn`. Closing, by tap or Escape, removes the page from the stack.
 */
import type { ReactNode } from "react";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import { haptics } from "../platform/haptics";
import { FingerPager } from "../ui/FingerPager";
import { useEscape } from "../ui/useEscape";
import { FullscreenSwipeDismiss } from "./FullscreenSwipeDismiss";
import type { PictureSource } from "./ownFile";
import { saveFullscreenImageToGallery, showFullscreenImageSaveSheet } from "./saveFullscreenImage";
import { type GalleryMotions, ZoomablePicture } from "./ZoomablePicture";

const ZOOM = { min: 0.1, max: 10 };

export interface GalleryPicture extends PictureSource {
  readonly fileName?: string | undefined;
}

interface Props {
  pictures: readonly GalleryPicture[];
  /**
   * Must be a valid position in `pictures`, since saving reads the entry without a check.
   */
  index: number;
  onTurn?: (index: number) => void;
  tileAt: (index: number) => HTMLImageElement | null | undefined;
  /**
   * Compared exactly with the tap's count: with 2, a single tap does nothing.
   */
  closingTaps: 1 | 2;
  motions: GalleryMotions;
  bars: ReactNode;
}

export function FullscreenGallery(props: Props) {
  const { pictures, index, onTurn = () => {}, tileAt, closingTaps, motions, bars } = props;
  const page = usePage();
  // Guards both turning and dragging away, so that one finger can move a picture that has room. A
  // picture without a motion counts as at rest.
  const isAtRest = () => !motions.get(index)?.hasRoom;
  const close = () => pages.remove(page);
  useEscape(close);

  // Nothing is saved until the sheet calls back.
  function offerToSave() {
    const { fileName, ...source } = pictures[index]!;
    haptics.medium();
    void showFullscreenImageSaveSheet(() => void saveFullscreenImageToGallery(source, fileName));
  }

  // `known` is the address that the browser actually chose for the thumbnail.
  function build(at: number) {
    return (
      <ZoomablePicture
        source={pictures[at]!}
        at={at}
        zoom={ZOOM}
        motions={motions}
        known={tileAt(at)?.currentSrc}
      />
    );
  }

  return (
    <FullscreenSwipeDismiss
      tile={() => tileAt(index)}
      picture={() => motions.get(index)?.image}
      mayDrag={isAtRest}
      onTap={(count) => count === closingTaps && close()}
      onHold={offerToSave}
      bars={bars}
    >
      <FingerPager
        axis="x"
        index={index}
        count={pictures.length}
        mayTurn={isAtRest}
        onTurn={onTurn}
        build={build}
      />
    </FullscreenSwipeDismiss>
  );
}
