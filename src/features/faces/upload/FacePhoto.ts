import { makeAutoObservable, observableRef } from "mobx";
import { isPassing, messageOf } from "../../../api/ApiError";
import { uploadFaceImage } from "../../../api/faces";
import { bestEffort } from "../../../kernel/bestEffort";
import { KeyedQueue } from "../../../kernel/KeyedQueue";
import { limitImageSize } from "../../../media/limitImageSize";
import { readLocalFile } from "../../../platform/readLocalFile";
import { ownCopies } from "../../../upload/ownCopies";
import { largestUpload } from "../../../upload/uploadLimits";
import { withoutMetadata } from "../../../upload/withoutMetadata";

const LONGEST_SIDE = 1024;

/** Large photos opened side by side would fill a phone's memory. */
const scaling = new KeyedQueue();

/** Where the phone keeps a picture that the server doesn't have yet. */
interface Copy {
  readonly copy: string;
}

/** No face could be made or found that would take the picture. */
export class FaceMissing extends Error {}

/** One picture of a face: on the server, or on its way there. */
export class FacePhoto {
  readonly id: string = crypto.randomUUID();
  /** "refused" is a picture that no other try would bring there. */
  state: "uploading" | "uploaded" | "failed" | "refused" | "removing" = "uploading";
  /** What the server is sent, once it is small enough. */
  file: File | undefined = undefined;
  url: string | undefined = undefined;
  /** Why the server doesn't have it. */
  problem = "";
  /** Where the phone has a copy, should the app be closed before the server has the picture. */
  private copy: string | undefined = undefined;

  /** An address stands for a picture that the face already has, and a copy for one of an earlier visit. */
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

  /** Whether it was picked on this page, be it at an earlier visit. */
  get isPicked(): boolean {
    return typeof this.source !== "string";
  }

  get isBusy(): boolean {
    return this.state === "uploading" || this.state === "removing";
  }

  /** What finds it again at the next visit, until the server has it. */
  get place(): string | undefined {
    return this.state === "uploading" || this.state === "failed" ? this.copy : undefined;
  }

  enter(state: FacePhoto["state"]): void {
    this.state = state;
  }

  /** `findFace` gives the face's id. It isn't asked for a file that is no picture. */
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

  /** Gives its address on the server, which takes it once however often it is sent. */
  async send(faceId: string): Promise<string> {
    return uploadFaceImage(faceId, await withoutMetadata(this.file!), this.copy ?? this.id);
  }

  /** For one that no further visit needs. */
  deleteCopy(): void {
    if (this.copy) bestEffort(ownCopies.delete(this.copy));
  }

  private fail(error: unknown): void {
    this.problem = messageOf(error);
    this.enter(isPassing(error) || error instanceof FaceMissing ? "failed" : "refused");
  }

  private async prepare(): Promise<File> {
    if (this.copy) {
      const kept = await readLocalFile(this.copy);
      if (!kept) throw new Error("图片已不在手机上，请重新选择");
      return kept;
    }
    const file = await scaling.run("", () =>
      limitImageSize(this.source as File, {
        longestSide: LONGEST_SIDE,
        maxBytes: largestUpload("face"),
      }),
    );
    // Without room for a copy, the picture still goes to the server.
    this.noteCopy(await ownCopies.keep(file).catch(() => undefined));
    return file;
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
