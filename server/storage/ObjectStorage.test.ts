/*
 * Checks that joining an upload keeps to the named parts while a replacement for one of them is
 * still arriving.
 */
import { PassThrough, Readable } from "node:stream";
import { text } from "node:stream/consumers";
import { afterAll, expect, it } from "vitest";
import { openStore } from "../store";
import { ObjectStorage } from "./ObjectStorage";

const storage = new ObjectStorage(openStore(), Date.now);
afterAll(() => storage.close());

it("joins the parts that were named, whatever arrives meanwhile", async () => {
  const key = "uploads/lin/film.mp4";
  const id = await storage.begin(key, "video/mp4");
  // Any part but the last must have at least 102,400 bytes.
  const start = "a".repeat(8_000_000);
  const parts = [
    await storage.putPart(key, id, 1, Readable.from([Buffer.from(start)])),
    await storage.putPart(key, id, 2, Readable.from([Buffer.from("end")])),
  ];
  const late = new PassThrough();
  const replacing = storage.putPart(key, id, 2, late);
  // Begun after `putPart` has passed its first look at the upload, so only its second look, once
  // the bytes are in, can refuse them.
  const completing = storage.complete(key, id, parts);
  late.end("other");

  await expect(replacing).rejects.toMatchObject({ code: "NoSuchUpload" });
  await completing;
  expect((await text(storage.read(key))).slice(start.length)).toBe("end");
});
