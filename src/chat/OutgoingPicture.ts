import { limitImageSize } from "../media/limitImageSize";
import { madeSmaller } from "../posts/publish/pickMedia";
import { unreadable } from "./DmRepositoryException";

/** A picture that only this device has. */
export class OutgoingPicture {
  /** As the person chose it, under a name that no other has on this device. */
  readonly file: File;
  #prepared: Promise<File> | undefined;

  constructor(file: File) {
    this.file = file;
  }

  /** As others get it. Rejects for one that can't be opened. */
  prepare(): Promise<File> {
    this.#prepared ??= prepare(this.file).catch(() => {
      this.#prepared = undefined;
      throw unreadable();
    });
    return this.#prepared;
  }
}

/** Drawn anew, of a size that is soon sent, since the file may also tell where the picture was taken. */
async function prepare(file: File): Promise<File> {
  const smaller = await madeSmaller(file);
  // A JPEG has been drawn anew by now.
  return file.type === "image/jpeg" ? smaller : limitImageSize(smaller, undefined, 0);
}
