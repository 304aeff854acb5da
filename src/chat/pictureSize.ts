import { loadImage } from "../media/loadImage";

/**
 * A picture's size stands at the end of its name on this device, as in "…-1200x900.jpg", and behind a "#" at
 * the end of its address. So whoever gets the picture keeps its room before it is there.
 */
const SIZE = /([1-9]\d*)x([1-9]\d*)(?:\.\w+)?$/;

export async function nameWithSize(name: string, picture: Blob): Promise<string> {
  const image = await loadImage(picture).catch(() => undefined);
  return image ? `${name}-${image.naturalWidth}x${image.naturalHeight}` : name;
}

/** The address at which a picture is, once it was under a name on this device. */
export function addressWithSize(address: string, name: string): string {
  const [, width, height] = SIZE.exec(name) ?? [];
  return width ? `${address}#${width}x${height}` : address;
}

/** Width over height, where the name or address tells. */
export function shapeNamedIn(content: string): number | undefined {
  const [, width, height] = SIZE.exec(content) ?? [];
  return width ? Number(width) / Number(height) : undefined;
}
