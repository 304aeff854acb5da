import { expect, it } from "vitest";
import { ownFile } from "./ownFile";

it.each([
  { source: "/documents/drafts/cover.jpg", isOwn: true, isFile: true },
  { source: "/documents/drafts/cover.jpg", isOwn: false, isFile: false },
  { source: "https://media.example/documents/photo.jpg", isOwn: true, isFile: false },
  { source: "C:\\photo.jpg", isOwn: true, isFile: false },
])("opens a file only by a path that the app itself wrote: %o", ({ source, isOwn, isFile }) => {
  expect(ownFile({ source, isOwn })).toBe(isFile ? source : undefined);
});
