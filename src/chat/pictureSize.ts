/**
 * The size at the end of a picture's address, as in "…#1200x900". It lets the receiver's phone reserve room
 * before the picture has loaded.
 */
const SIZE = /#([1-9]\d*)x([1-9]\d*)$/;

/** How many bytes of a picture are read first to find its size, which is usually near the beginning. */
const HEAD_BYTES = 256 * 1024;

export async function sizeMark(picture: Blob): Promise<string> {
  const head = picture.slice(0, HEAD_BYTES, picture.type);
  return sizeOf(head).catch(() => sizeOf(picture).catch(() => "#"));
}

export const isSizeOnly = (address: string): boolean => address.startsWith("#");

export function addressWithSize(address: string, former: string): string {
  const [size = ""] = SIZE.exec(former) ?? [];
  return address + size;
}

export function aspectRatioIn(content: string): number | undefined {
  const [, width, height] = SIZE.exec(content) ?? [];
  return width ? Number(width) / Number(height) : undefined;
}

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
