/*
 * Runs `NarrowCopies` on a real `ObjectStorage` with pictures drawn here, and checks when it makes
 * a copy and when it gives `undefined`, so that the picture itself is sent. The tests share one
 * storage, so each adds files under keys of its own. Real workers do the jobs except in the last
 * test, which replaces them to watch the queue.
 */
import { createCanvas, loadImage } from "@napi-rs/canvas";
import { setImmediate as nextRound } from "node:timers/promises";
import { afterAll, expect, it, onTestFinished, vi } from "vitest";
import { Workers } from "../workers/Workers";
import { openStore } from "../store";
import { NarrowCopies } from "./NarrowCopies";
import { ObjectStorage } from "./ObjectStorage";

const storage = new ObjectStorage(openStore(), Date.now);
const copies = new NarrowCopies(storage);
afterAll(() => Promise.all([copies.close(), storage.close()]));

const PLACE = { width: 160, height: 160 };
const canvas = createCanvas(720, 720);
canvas.getContext("2d").fillRect(200, 200, 320, 320);
const picture = canvas.toBuffer("image/png");

it("keeps transparent parts transparent, and gives no copy of a hidden picture", async () => {
  await storage.add("face.png", "image/png", picture);
  const copy = await loadImage((await copies.of("face.png", PLACE))!);
  const context = createCanvas(160, 160).getContext("2d");
  context.drawImage(copy, 0, 0);
  const clearnessAt = (place: number) => context.getImageData(place, place, 1, 1).data[3];
  // The copy shrinks 720 to 160, so the filled square from 200 to 520 lands at about 44 to 116.
  // Point 2 lies outside it and point 80 inside.
  expect([clearnessAt(2), clearnessAt(80)]).toEqual([0, 255]);

  // The copy is already in memory by now, so this also shows that `of` asks the storage before it
  // looks there.
  storage.hide("face.png");
  await expect(copies.of("face.png", PLACE)).rejects.toMatchObject({ status: 404 });
});

it("makes no copy of an animated or broken picture", async () => {
  // A PNG chunk starts with four bytes of length before its name, so the insertion falls between
  // whole chunks.
  const start = picture.indexOf("IDAT") - 4;
  const frames = Buffer.from("000000086163544c0000000200000000f38d9370", "hex");
  const moving = Buffer.concat([picture.subarray(0, start), frames, picture.subarray(start)]);
  await storage.add("moving.png", "image/png", moving);
  expect(await copies.of("moving.png", PLACE)).toBeUndefined();

  const webp = await canvas.encode("webp");
  await storage.add("still.webp", "image/webp", webp);
  expect(await copies.of("still.webp", PLACE)).toBeDefined();
  // The still picture got a copy, so only this changed bit can explain the refusal. Byte 20 comes
  // after 12 bytes of RIFF header and 8 of chunk header.
  webp.writeUInt8(webp.readUInt8(20) | 0b10, 20);
  await storage.add("moving.webp", "image/webp", webp);
  expect(await copies.of("moving.webp", PLACE)).toBeUndefined();
  // Ends after 16 bytes, before there is a byte 20 to look at.
  await storage.add("cut.webp", "image/webp", Buffer.from("RIFF\0\0\0\0WEBPVP8X"));
  expect(await copies.of("cut.webp", PLACE)).toBeUndefined();
});

it("makes no copy that would be too long for a WebP", async () => {
  // At the narrowest width, 160, the copy would be 160 × 105 = 16,800 high, and WebP allows
  // 16,383.
  await storage.add("endless.png", "image/png", createCanvas(200, 21_000).toBuffer("image/png"));
  expect(await copies.of("endless.png", PLACE)).toBeUndefined();
});

it("doesn't load a huge file that is called a picture", async () => {
  const bytes = Buffer.concat([picture, Buffer.alloc(50 * 1024 ** 2)]);
  await storage.add("huge.png", "image/png", bytes);
  expect(await copies.of("huge.png", PLACE)).toBeUndefined();
});

it("works on one picture of a person at a time, so that others needn't wait for all of them", async () => {
  let [running, most] = [0, 0];
  const work = vi.spyOn(Workers.prototype, "work").mockImplementation(async () => {
    most = Math.max(most, ++running);
    await nextRound();
    running--;
    // Serves as the answer to both jobs: a shape of 1 leads on to width 160 and the second job.
    return 1;
  });
  onTestFinished(() => work.mockRestore());
  const keys = ["made/1.png", "made/2.png", "faces/3"];
  // Names the owner, who would otherwise be taken from the key and differ for each picture.
  for (const key of keys) await storage.add(key, "image/png", picture, "lin");
  await Promise.all(keys.map((key) => copies.of(key, PLACE)));
  expect(most).toBe(1);
});
