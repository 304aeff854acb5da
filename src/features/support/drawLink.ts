import { encodeQR } from "qr";

/** Sharp also where another phone shows the saved picture in full size. */
const DOT_PX = 20;
/** Cameras need this much white around the code, in dots. */
const BORDER = 4;

/** A link as a picture that a phone's camera can read; gives the picture's address. */
export function drawLink(link: string): string {
  const rows = encodeQR(link, "raw", { border: BORDER });
  const canvas = document.createElement("canvas");
  canvas.width = canvas.height = rows.length * DOT_PX;
  const context = canvas.getContext("2d")!;
  context.fillStyle = "#fff";
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.fillStyle = "#000";
  for (const [y, row] of rows.entries())
    for (const [x, isDark] of row.entries())
      if (isDark) context.fillRect(x * DOT_PX, y * DOT_PX, DOT_PX, DOT_PX);
  return canvas.toDataURL();
}
