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

  /** Of a size that is soon sent. Rejects for one that can't be opened. */
  prepare(): Promise<File> {
    this.#prepared ??= madeSmaller(this.file).catch(() => {
      this.#prepared = undefined;
      throw unreadable();
    });
    return this.#prepared;
  }
}
