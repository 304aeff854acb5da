import type { PlainFile } from "./PlainFile";

/** A file for tests, with no metadata to remove. */
export const plainFile = (content: BlobPart, name: string) =>
  new File([content], name) as PlainFile;
