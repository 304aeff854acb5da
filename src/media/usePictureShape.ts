import { useEffect, useState } from "react";
import { imageAddress } from "./imageAddress";
import type { ShownSize } from "./ShownSize";

/** Width over height, until the picture has come. */
const USUAL_SHAPE = 0.75;

interface Size {
  readonly width: number;
  readonly height: number;
}

const known = new Map<string, number>();

/**
 * The shape of a picture's place, and what to tell it once the picture is there. It is known from then on,
 * so that a view that is made anew has its size at once.
 */
export function usePictureShape(url: string, size: ShownSize, usual = USUAL_SHAPE) {
  const [shape, setShape] = useState(() => known.get(url) ?? shapeInMemory(url, size));

  // The same picture may get another address, as when it has been uploaded.
  useEffect(() => {
    if (shape) known.set(url, shape);
  }, [url, shape]);

  const onLoad = ({ width, height }: Size) => setShape(width / height);
  return { shape: shape ?? usual, onLoad };
}

/** The browser still has a picture that the page below shows. */
function shapeInMemory(url: string, size: ShownSize): number | undefined {
  const image = new Image();
  image.src = imageAddress(url, size) ?? "";
  return image.complete && image.naturalWidth
    ? image.naturalWidth / image.naturalHeight
    : undefined;
}
