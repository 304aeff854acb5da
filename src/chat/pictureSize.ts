/**
 * A picture's size stands behind a "#" at the end of its address, as in "…#1200x900". So whoever gets the
 * picture keeps its room before it is there.
 */
const SIZE = /#([1-9]\d*)x([1-9]\d*)$/;

/** The beginning of a photo tells its size, and is read in a moment. */
const HEAD_BYTES = 256 * 1024;

/**
 * Gives the end of a picture's address, which tells its size. Until there is an address, this end alone keeps
 * room for the picture.
 */
export async function sizeMark(picture: Blob): Promise<string> {
  const head = picture.slice(0, HEAD_BYTES, picture.type);
  return sizeOf(head).catch(() => sizeOf(picture).catch(() => "#"));
}

export const isPlaceOnly = (address: string): boolean => address.startsWith("#");

/** Gives a picture's new address the size that its `former` one ended in. */
export function addressWithSize(address: string, former: string): string {
  const [size = ""] = SIZE.exec(former) ?? [];
  return address + size;
}

/** Width over height, where the address tells. */
export function shapeNamedIn(content: string): number | undefined {
  const [, width, height] = SIZE.exec(content) ?? [];
  return width ? Number(width) / Number(height) : undefined;
}

/** Without waiting until its pixels are there, as `loadImage` does. */
function sizeOf(picture: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const image = new Image();
    const url = URL.createObjectURL(picture);
    image.addEventListener("load", () => {
      URL.revokeObjectURL(url);
      resolve(`#${image.naturalWidth}x${image.naturalHeight}`);
    });
    image.addEventListener("error", () => {
      URL.revokeObjectURL(url);
      reject(new Error("No picture"));
    });
    image.src = url;
  });
}
