/** Stands in for a missing background picture on `BackgroundEditPage`. */
export const SOLID_BACKGROUND = "#2e241c";

export function drawSolidBackground(): Promise<Blob> {
  const context = new OffscreenCanvas(1170, 720).getContext("2d")!;
  context.fillStyle = SOLID_BACKGROUND;
  context.fillRect(0, 0, 1170, 720);
  return context.canvas.convertToBlob({ type: "image/png" });
}
