import { cover, naturalSize, type Placement, type Size } from "./placement";

/** `circle` makes the corners transparent. */
export type ImageCropShape = "circle" | "rectangle";

export interface Crop {
  shape: ImageCropShape;
  /** The size of the frame on the screen. `place` is where the picture lay in it. */
  frame: Size;
  place: Placement;
  outputWidth: number;
}

export async function cropPicture(image: HTMLImageElement, crop: Crop): Promise<Blob> {
  const { frame, outputWidth: width } = crop;
  const height = Math.round((width * frame.height) / frame.width);
  const context = new OffscreenCanvas(width, height).getContext("2d")!;
  if (crop.shape === "circle") {
    context.ellipse(width / 2, height / 2, width / 2, height / 2, 0, 0, 2 * Math.PI);
    context.clip();
  }
  // A white background for transparent pictures.
  context.fillStyle = "#fff";
  context.fillRect(0, 0, width, height);
  const { x, y, width: cutWidth, height: cutHeight } = shownPart(naturalSize(image), crop);
  context.imageSmoothingQuality = "high";
  context.drawImage(image, x, y, cutWidth, cutHeight, 0, 0, width, height);
  return context.canvas.convertToBlob({ type: "image/png" });
}

/** The part of a picture that lies in the frame, in the picture's own pixels. */
export function shownPart(picture: Size, { frame, place }: Pick<Crop, "frame" | "place">) {
  const drawn = cover(picture, frame);
  const pixels = picture.width / (drawn.width * place.scale);
  return {
    x: picture.width / 2 - (frame.width / 2 + place.x) * pixels,
    y: picture.height / 2 - (frame.height / 2 + place.y) * pixels,
    width: frame.width * pixels,
    height: frame.height * pixels,
  };
}
