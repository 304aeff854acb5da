import { readFileSync } from "node:fs";
import { expect, it } from "vitest";
import { joinMp4 } from "./joinMp4";

const clip = (name: string) => readFileSync(new URL(`./clips/${name}.mp4`, import.meta.url));

/** The first table of a kind: its entries' first numbers. */
function entries(file: Buffer, type: string, entryLength: number): number[] {
  const at = file.indexOf(type) + 8;
  return Array.from({ length: file.readUInt32BE(at) }, (_, index) =>
    file.readUInt32BE(at + 4 + index * entryLength),
  );
}

it("finds every chunk of each file where it now stands", () => {
  const files = [clip("city"), clip("lanterns")];
  const joined = joinMp4(files);
  const chunks = files.flatMap((file) =>
    entries(file, "stco", 4).map((at) => file.subarray(at, at + 16)),
  );
  const moved = entries(joined, "stco", 4).map((at) => joined.subarray(at, at + 16));
  expect(moved).toEqual(chunks);
  // Key frames: each file begins with one, and the second file's count on from the first's 120.
  expect(entries(joined, "stss", 4)).toContain(121);
});
