import { makeAutoObservable } from "mobx";
import { Scope } from "../kernel/Scope";
import { uploadFile } from "./uploadFile";

/** A file that goes to the server as soon as it is chosen, while the person goes on with the form. */
export class FileUpload {
  readonly id: string = crypto.randomUUID();
  /** Where the server has it. */
  url: string | undefined = undefined;
  hasFailed = false;
  readonly #scope = new Scope();

  /** An address stands for a file that was uploaded before. */
  constructor(readonly source: File | string) {
    if (typeof source === "string") this.url = source;
    makeAutoObservable(this, { source: false });
  }

  get isUnderWay(): boolean {
    return this.url === undefined && !this.hasFailed;
  }

  /** Answers whether the file is there, and nothing if it was taken out of the form meanwhile. */
  async send(): Promise<boolean | undefined> {
    if (typeof this.source === "string") return true;
    this.settle(undefined, false);
    try {
      const options = { signal: this.#scope.signal, isUrgent: true };
      const { fileUrl } = await uploadFile(this.source, options);
      if (this.#scope.ended) return undefined;
      this.settle(fileUrl, false);
      return true;
    } catch (error) {
      if (this.#scope.ended) return undefined;
      console.warn("The file could not be uploaded", error);
      this.settle(undefined, true);
      return false;
    }
  }

  /** For a file that leaves the form. */
  end(): void {
    this.#scope.end();
  }

  private settle(url: string | undefined, hasFailed: boolean): void {
    this.url = url;
    this.hasFailed = hasFailed;
  }
}
