import { encodeQR } from "qr";

const DOT_PX = 20;
/** The width of the white border, in dots. Cameras need it to find the code. */
const BORDER = 4;

export function drawQrCode(link: string): string {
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
