import { useEffect, useState } from "react";
import { imageAddress } from "./imageAddress";
import type { ShownSize } from "./ShownSize";

/** Width divided by height. */
const USUAL_SHAPE = 0.75;

interface Size {
  readonly width: number;
  readonly height: number;
}

const known = new Map<string, number>();

export function usePictureShape(url: string, size: ShownSize, usual = USUAL_SHAPE) {
  const [shape, setShape] = useState(() => known.get(url) ?? shapeInMemory(url, size));

  // The same picture may get a new address, as after its upload.
  useEffect(() => {
    if (shape) known.set(url, shape);
  }, [url, shape]);

  const onLoad = ({ width, height }: Size) => setShape(width / height);
  return { shape: shape ?? usual, onLoad };
}

/** Returns the shape if the browser has the picture in memory. If not, begins to load the picture. */
function shapeInMemory(url: string, size: ShownSize): number | undefined {
  const image = new Image();
  image.src = imageAddress(url, size) ?? "";
  return image.complete && image.naturalWidth
    ? image.naturalWidth / image.naturalHeight
    : undefined;
}
