/*
 * Lets a finger page sideways through pictures that can each be zoomed. Each mounted picture
 * enters its motion in the shared map, where the pager looks up whether a drag belongs to the
 * picture or may turn the page.
 */
import { useState } from "react";
import { FingerPager } from "../ui/FingerPager";
import { partOfScreen } from "./ShownSize";
import { type GalleryMotions, ZoomablePicture } from "./ZoomablePicture";

/**
 * Must stay one object: a new one per render would make `ZoomablePicture` build a new motion and
 * lose the zoom.
 */
const ZOOM = { min: 0.5, max: 4 };

interface Props {
  urls: readonly string[];
  index: number;
  onTurn: (index: number) => void;
}

export function PicturePager({ urls, index, onTurn }: Props) {
  const [motions] = useState<GalleryMotions>(() => new Map());

  function build(at: number) {
    return (
      <ZoomablePicture
        source={{ source: urls[at]! }}
        shown={partOfScreen(1)}
        at={at}
        zoom={ZOOM}
        motions={motions}
      />
    );
  }

  return (
    <FingerPager
      axis="x"
      index={index}
      count={urls.length}
      mayTurn={() => !motions.get(index)?.hasRoom}
      onTurn={onTurn}
      build={build}
    />
  );
}
