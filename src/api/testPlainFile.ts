/*
 * Makes a named `File` from the content, typed as a `PlainFile`.
 */
import type { PlainFile } from "./PlainFile";

export const plainFile = (content: BlobPart, name: string) =>
  new File([content], name) as PlainFile;
