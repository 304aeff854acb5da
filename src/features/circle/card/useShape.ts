import { useState } from "react";

interface Size {
  readonly width: number;
  readonly height: number;
}

const shapes = new Map<string, number>();

/**
 * The width of a picture over its height, and what to tell once the picture has come. Known from then on,
 * so that a card drawn anew has its height at once.
 */
export function useShape(url: string, usual: number): [shape: number, learn: (size: Size) => void] {
  const [shape, setShape] = useState(() => shapes.get(url) ?? usual);

  function learn({ width, height }: Size) {
    if (!width || !height) return;
    shapes.set(url, width / height);
    setShape(width / height);
  }
  return [shape, learn];
}
