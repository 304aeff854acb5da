/*
 * Checks that a picture still being made smaller blocks a run, and that it does not turn up in a
 * form emptied meanwhile.
 */
import { expect, it, vi } from "vitest";
import type { GenerationModel } from "../../../generation/GenerationModel";
import { FormMedia } from "./FormMedia";

/**
 * Vitest moves `vi.mock` above the imports, so what its factory uses has to be hoisted too.
 */
const shrinking = vi.hoisted(() => ({ end: () => {} }));
vi.mock(import("../../../media/limitImageSize"), () => ({
  limitImageSize: (file: File) => new Promise<File>((done) => (shrinking.end = () => done(file))),
}));

const model = {
  references: "optional",
  firstFrame: "none",
  lastFrame: "none",
  audio: "none",
} as GenerationModel;

it("blocks a run while a picture is being made smaller, and keeps that picture out of an emptied form", async () => {
  const media = new FormMedia();
  const adding = media.addReferences([new File(["a"], "a.jpg")], 4);
  expect(media.problemFor(model)).toBe("素材上传中，请稍候");

  media.clear();
  // The file gets ready only after the clearing, so it belongs to a past round.
  shrinking.end();
  await adding;
  expect(media.isEmpty).toBe(true);
  expect(media.problemFor(model)).toBeUndefined();
});
