import { useEffect, useState } from "react";
import { imageAddress } from "./imageAddress";
import type { ShownSize } from "./ShownSize";

/** Width divided by height, assumed until the picture has loaded. */
const USUAL_SHAPE = 0.75;

interface Size {
  readonly width: number;
  readonly height: number;
}

const known = new Map<string, number>();

/**
 * Returns the shape of a picture, and the `onLoad` by which the shape becomes known. Known shapes are
 * remembered, so that a view has its size at once when it is mounted again.
 */
export function usePictureShape(url: string, size: ShownSize, usual = USUAL_SHAPE) {
  const [shape, setShape] = useState(() => known.get(url) ?? shapeInMemory(url, size));

  // Also remembers the shape when the same picture gets another address, as after its upload.
  useEffect(() => {
    if (shape) known.set(url, shape);
  }, [url, shape]);

  const onLoad = ({ width, height }: Size) => setShape(width / height);
  return { shape: shape ?? usual, onLoad };
}

/** Finds the shape of a picture that the browser still has in memory, since the page below shows it. */
function shapeInMemory(url: string, size: ShownSize): number | undefined {
  const image = new Image();
  image.src = imageAddress(url, size) ?? "";
  return image.complete && image.naturalWidth
    ? image.naturalWidth / image.naturalHeight
    : undefined;
}
