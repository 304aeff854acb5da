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
