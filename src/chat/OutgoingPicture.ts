import { madeSmaller } from "../posts/publish/pickMedia";
import { unreadable } from "./DmRepositoryException";

/** A picture that isn't uploaded yet. */
export class OutgoingPicture {
  /** The picture as the person chose it, under a file name that is unique on this device. */
  readonly file: File;
  #prepared: Promise<File> | undefined;

  constructor(file: File) {
    this.file = file;
  }

  /** Makes the picture small enough to be sent quickly. Rejects if the picture can't be opened. */
  prepare(): Promise<File> {
    this.#prepared ??= madeSmaller(this.file).catch(() => {
      this.#prepared = undefined;
      throw unreadable();
    });
    return this.#prepared;
  }
}
