/*
 * Decodes a HEIC photo into RGBA pixels with libheif.
 */
import libheif from "libheif-js/libheif-wasm/libheif-bundle.mjs";

/** Returns the photo upright, however the phone was held. */
export async function decodeHeic(photo: Blob): Promise<ImageData> {
  const pictures = new (libheif().HeifDecoder)().decode(await photo.arrayBuffer());
  // A HEIC file can hold several pictures; the one marked as primary is the photo.
  const picture = pictures.find((each) => each.is_primary());
  if (!picture) throw new Error("This isn't a photo in HEIC");
  const pixels = new ImageData(picture.get_width(), picture.get_height());
  // `display` reports through a callback, which gets nothing if decoding fails.
  return new Promise((resolve, reject) =>
    picture.display(pixels, (drawn) => (drawn ? resolve(drawn) : reject(new Error("Damaged")))),
  );
}
