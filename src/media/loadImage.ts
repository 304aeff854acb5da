/** Loads a picture so that its pixels can be read. */
export async function loadImage(source: string | Blob): Promise<HTMLImageElement> {
  const url = typeof source === "string" ? source : URL.createObjectURL(source);
  try {
    const image = new Image();
    image.crossOrigin = "anonymous";
    image.src = url;
    await image.decode();
    return image;
  } finally {
    if (url !== source) URL.revokeObjectURL(url);
  }
}
