/*
 * Makes a picture smaller once and shares the result between callers.
 */
import { madeSmaller } from "../posts/publish/pickMedia";
import { unreadable } from "./DmRepositoryException";

export class OutgoingPicture {
  readonly file: File;
  #prepared: Promise<File> | undefined;

  constructor(file: File) {
    this.file = file;
  }

  prepare(): Promise<File> {
    this.#prepared ??= madeSmaller(this.file).catch(() => {
      // Forgets the failure, so the next call tries again.
      this.#prepared = undefined;
      throw unreadable();
    });
    return this.#prepared;
  }
}
