import { useState } from "react";
import { imageAddress } from "../../media/imageAddress";
import { defaultCache } from "../../media/imageCaches";

/** Width over height, until the picture has come. */
const USUAL_SHAPE = 0.75;

interface Size {
  readonly width: number;
  readonly height: number;
}

/** The shape of a picture's place, and what to tell it once the picture is there. */
export function usePictureShape(url: string, usual = USUAL_SHAPE) {
  const [shape, setShape] = useState(() => shapeInMemory(url) ?? usual);
  return { shape, onLoad: ({ width, height }: Size) => setShape(width / height) };
}

/** The browser still has a picture that the page below shows. */
function shapeInMemory(url: string): number | undefined {
  const image = new Image();
  image.src = imageAddress(url, defaultCache) ?? "";
  return image.complete && image.naturalWidth
    ? image.naturalWidth / image.naturalHeight
    : undefined;
}
