import { makeAutoObservable } from "mobx";
import { bestEffort } from "../kernel/bestEffort";
import { now } from "../kernel/clock";
import { Scope } from "../kernel/Scope";
import { readLocalFile } from "../platform/readLocalFile";
import { discardReference } from "./discardReference";
import { ownCopies } from "./ownCopies";
import { uploadFile } from "./uploadFile";

/** The storage deletes what no run has taken after a day. */
const USABLE_MS = 20 * 60 * 60_000;

/**
 * A file for one run of the AI. It goes to the server as soon as it is chosen, while the person goes on
 * with the form, and once more for every further run.
 */
export class FileUpload {
  readonly id: string = crypto.randomUUID();
  /** Where the server has it. */
  url: string | undefined = undefined;
  state: "idle" | "sending" | "failed" = "idle";
  /** Where the phone has it. */
  private path: string | undefined = undefined;
  readonly #file: File | undefined;
  readonly #scope = new Scope();

  /** Takes a file, the path of a copy that the phone keeps, or the address of something that is there. */
  constructor(given: File | string) {
    if (typeof given !== "string") this.#file = given;
    else if (given.startsWith("/documents/")) this.path = given;
    else {
      this.url = given;
      this.path = ownCopies.pathOf(given);
    }
    makeAutoObservable(this);
  }

  /** For showing it. */
  get source(): File | string {
    return this.#file ?? this.url ?? this.path!;
  }

  /** What finds it again after a reload. */
  get place(): string | undefined {
    return this.url ?? this.path;
  }

  /** Answers whether the file is there, and nothing if it was taken out of the form meanwhile. */
  async send(): Promise<boolean | undefined> {
    if (this.url) return true;
    this.enter("sending");
    try {
      const file = this.#file ?? (await readLocalFile(this.path!));
      if (!file) throw new Error("The phone's copy is gone");
      const copy = this.path ? undefined : await this.keepCopy(file);
      const { signal } = this.#scope;
      const { fileUrl } = await uploadFile(file, { signal, isUrgent: true, isReference: true });
      // Without room for a copy, the form still works until it is closed.
      const path = await ownCopies.keepUploaded(file, fileUrl).catch(() => undefined);
      if (this.#scope.ended) return void discardReference(fileUrl);
      this.settle(fileUrl, path);
      if (copy) bestEffort(ownCopies.delete(copy));
      return true;
    } catch (error) {
      if (this.#scope.ended) return undefined;
      console.warn("The file could not be uploaded", error);
      this.enter("failed");
      return false;
    }
  }

  /** For a form that comes back. Tells whether the file is still to be had, if not from the server. */
  async findAgain(): Promise<boolean> {
    if (!this.path || this.#file) return true;
    const copy = await readLocalFile(this.path);
    if (copy && now() - copy.lastModified > USABLE_MS) this.release();
    return copy !== undefined;
  }

  /** The run has taken the upload with it; the next one needs its own. */
  release(): void {
    if (this.isUploadedHere) this.url = undefined;
  }

  /** For a file that the person takes out of the form. */
  remove(): void {
    this.end();
    if (this.url && this.isUploadedHere) discardReference(this.url);
  }

  /** For a form that closes. What has arrived stays: an order for it may be on its way. */
  end(): void {
    this.#scope.end();
  }

  /** Otherwise it is something that was there before, such as one of the person's works. */
  private get isUploadedHere(): boolean {
    return (this.#file ?? this.path) !== undefined;
  }

  /** Should the app be closed before the upload is through, the form has the file all the same. */
  private async keepCopy(file: File): Promise<string | undefined> {
    const path = await ownCopies.keep(file).catch(() => undefined);
    this.moveTo(path);
    return path;
  }

  private moveTo(path: string | undefined): void {
    this.path = path;
  }

  private settle(url: string, path: string | undefined): void {
    this.url = url;
    this.path = path;
    this.enter("idle");
  }

  private enter(state: FileUpload["state"]): void {
    this.state = state;
  }
}
