import { createCanvas } from "@napi-rs/canvas";
import { expect, it } from "vitest";
import { openPicture } from "./openPicture";

it("looks at the size of a picture before it decodes it", async () => {
  const small = createCanvas(3, 2).toBuffer("image/png");
  expect(await openPicture(small)).toMatchObject({ width: 3, height: 2 });

  const swollen = Buffer.from(small);
  swollen.writeUInt32BE(14_000, 16);
  swollen.writeUInt32BE(14_000, 20);
  await expect(openPicture(swollen)).rejects.toThrow("Too large");
});

it.each([
  // The first frame is large and has an arithmetic coding. The small frame after it hides its size.
  ["JPEG", "ffd8ffc9000b0836b036b001011100ffda0008010100003f00ffc0000b080010001001011100ffd9"],
  ["GIF", "4749463839610a000a00800000000000ffffff2c00000000b036b0360002024401003b"],
])("isn't misled by a %s that looks small", async (_, hex) => {
  await expect(openPicture(Buffer.from(hex, "hex"))).rejects.toThrow("Too large");
});
