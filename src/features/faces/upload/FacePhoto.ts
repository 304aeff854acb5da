import { makeAutoObservable, observableRef } from "mobx";
import { ApiError, isPassing, messageOf } from "../../../api/ApiError";
import { uploadFaceImage } from "../../../api/faces";
import { bestEffort } from "../../../kernel/bestEffort";
import { KeyedQueue } from "../../../kernel/KeyedQueue";
import { limitImageSize } from "../../../media/limitImageSize";
import { readLocalFile } from "../../../platform/readLocalFile";
import { ownCopies } from "../../../upload/ownCopies";
import { largestUpload } from "../../../upload/uploadLimits";
import { withoutMetadata } from "../../../upload/withoutMetadata";

const LONGEST_SIDE = 1024;

/** Scales one photo at a time, since several large ones could fill a phone's memory. */
const scaling = new KeyedQueue();

interface Copy {
  readonly copy: string;
}

/** Thrown if the face can't be created or loaded. */
export class FaceMissing extends Error {}

export class FacePhoto {
  readonly id: string = crypto.randomUUID();
  /** A "failed" upload can be retried, a "refused" one can't. */
  state: "uploading" | "uploaded" | "failed" | "refused" | "removing" = "uploading";
  file: File | undefined = undefined;
  url: string | undefined = undefined;
  problem = "";
  /**
   * The path of the phone's copy, which the next visit can send if the app is closed before the upload ends.
   */
  private copy: string | undefined = undefined;

  /** `source` is an address for a picture that the server has. */
  constructor(readonly source: File | Copy | string) {
    if (typeof source === "string") {
      this.url = source;
      this.state = "uploaded";
    } else if ("copy" in source) {
      this.copy = source.copy;
      this.state = "failed";
    }
    makeAutoObservable(this, { source: false, file: observableRef });
  }

  /** Whether the picture was picked on this phone, and not loaded with the face. */
  get isPicked(): boolean {
    return typeof this.source !== "string";
  }

  get isBusy(): boolean {
    return this.state === "uploading" || this.state === "removing";
  }

  /** The path of the phone's copy, while the picture still has to be uploaded. */
  get place(): string | undefined {
    return this.state === "uploading" || this.state === "failed" ? this.copy : undefined;
  }

  enter(state: FacePhoto["state"]): void {
    this.state = state;
  }

  /** Calls `findFace` for the face's id only if the file turns out to be a picture. */
  async upload(findFace: () => Promise<string>): Promise<void> {
    this.enter("uploading");
    try {
      this.show(this.file ?? (await this.prepare()));
      this.arrive(await this.send(await findFace()));
    } catch (error) {
      this.fail(error);
      throw error;
    }
  }

  /** If the picture is sent again, the server recognises it and stores no second one. */
  async send(faceId: string): Promise<string> {
    // Without its ending, which may hold letters that no header can carry.
    const copyName = this.copy?.split(/[/.]/).at(-2);
    return uploadFaceImage(faceId, await withoutMetadata(this.file!), copyName ?? this.id);
  }

  deleteCopy(): void {
    if (this.copy) bestEffort(ownCopies.delete(this.copy));
  }

  private fail(error: unknown): void {
    this.problem = messageOf(error);
    this.enter(mayStillArrive(error) ? "failed" : "refused");
    if (this.state === "refused") this.deleteCopy();
  }

  private async prepare(): Promise<File> {
    const picked = this.copy ? await readLocalFile(this.copy) : (this.source as File);
    if (!picked) throw new Error("图片已不在手机上，请重新选择");
    // Keeps the photo before it is scaled, as the app may be closed meanwhile. Goes on without a copy if the
    // phone is full.
    if (!this.copy) this.noteCopy(await ownCopies.keep(picked).catch(() => undefined));
    return scaling.run("", () =>
      limitImageSize(picked, { longestSide: LONGEST_SIDE, maxBytes: largestUpload("face") }),
    );
  }

  private noteCopy(path: string | undefined): void {
    this.copy = path;
  }

  private show(file: File): void {
    this.file = file;
  }

  private arrive(url: string): void {
    this.url = url;
    this.enter("uploaded");
  }
}

const mayStillArrive = (error: unknown) =>
  isPassing(error) ||
  error instanceof FaceMissing ||
  // The login has run out, so the picture waits for its owner.
  (error instanceof ApiError && error.status === 401);
