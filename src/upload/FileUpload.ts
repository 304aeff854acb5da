import { makeAutoObservable } from "mobx";
import { perform } from "../api/request";
import { bestEffort } from "../kernel/bestEffort";
import { now } from "../kernel/clock";
import { Scope } from "../kernel/Scope";
import { readLocalFile } from "../platform/readLocalFile";
import { ownCopies } from "./ownCopies";
import { uploadFile } from "./uploadFile";

/** The storage may soon delete an older upload. */
const USABLE_MS = 20 * 60 * 60_000;

/** A file that an AI run works with. */
export class FileUpload {
  readonly id: string = crypto.randomUUID();
  url: string | undefined = undefined;
  state: "idle" | "sending" | "failed" = "idle";
  private path: string | undefined = undefined;
  /** The phone's copy of a file that hasn't arrived yet, so no run can have taken it. */
  #unsent: Promise<string | undefined> | undefined;
  readonly #file: File | undefined;
  readonly #scope = new Scope();

  /** Takes a picked file, the path of the phone's copy, or the address of a file that is on the web. */
  constructor(given: File | string) {
    if (typeof given !== "string") this.#file = given;
    else if (given.startsWith("/documents/")) this.path = given;
    else {
      this.url = given;
      this.path = ownCopies.pathOf(given);
    }
    makeAutoObservable(this);
  }

  get source(): File | string {
    return this.#file ?? this.url ?? this.path!;
  }

  get place(): string | undefined {
    return this.url ?? this.path;
  }

  /** If `end` or `remove` is called meanwhile, this resolves, and there is no `url`. */
  async send(): Promise<void> {
    if (this.url) return;
    this.enter("sending");
    try {
      const file = this.#file ?? (await readLocalFile(this.path!));
      if (!file) throw new Error("The phone's copy is gone");
      if (!this.path) await (this.#unsent = this.keepCopy(file));
      const { signal } = this.#scope;
      const url = await uploadFile(file, { signal, isUrgent: true, isReference: true });
      // The phone may have no room for a copy.
      const path = await ownCopies.keepUploaded(file, url).catch(() => undefined);
      if (this.#scope.ended) return discardReference(url);
      this.settle(url, path);
      this.deleteUnsent();
    } catch (error) {
      if (this.#scope.ended) return;
      console.warn("The file could not be uploaded", error);
      this.enter("failed");
      throw error;
    }
  }

  async findAgain(): Promise<boolean> {
    if (!this.path || this.#file) return true;
    this.moveTo(ownCopies.findIn(await ownCopies.list(), this.path) ?? this.path);
    const copy = await readLocalFile(this.path);
    if (copy && now() - copy.lastModified > USABLE_MS) this.release();
    return copy !== undefined;
  }

  /** Call this when a run has begun, as the storage will delete its uploads. */
  release(): void {
    if (this.isUploadedHere) this.url = undefined;
  }

  remove(): void {
    this.end();
    this.deleteUnsent();
    // After `release`, a run has the file, and its page may edit the run again with the phone's copy.
    if (!this.url || !this.isUploadedHere) return;
    discardReference(this.url);
    if (this.path) bestEffort(ownCopies.delete(this.path));
  }

  /** Keeps a finished upload, unlike `remove`. */
  end(): void {
    this.#scope.end();
  }

  private get isUploadedHere(): boolean {
    return (this.#file ?? this.path) !== undefined;
  }

  /** Keeps a copy on the phone, so that the form has the file even if the app is closed during the upload. */
  private async keepCopy(file: File): Promise<string | undefined> {
    const path = await ownCopies.keep(file).catch(() => undefined);
    this.moveTo(path);
    return path;
  }

  private deleteUnsent(): void {
    void this.#unsent?.then((path) => path && bestEffort(ownCopies.delete(path)));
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

/** Asks the server to delete an upload, unless an AI run uses it. */
function discardReference(fileUrl: string): void {
  bestEffort(perform("POST", "/api/v1/oss/discard", { body: { file_url: fileUrl } }));
}
