import type { PlainFile } from "./PlainFile";

/** For tests whose files nobody has taken with a phone. */
export const plainFile = (content: BlobPart, name: string) =>
  new File([content], name) as PlainFile;
