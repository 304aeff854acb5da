import { makeAutoObservable, observableRef } from "mobx";
import { isPassing, messageOf } from "../../../api/ApiError";
import { uploadFaceImage } from "../../../api/faces";
import { KeyedQueue } from "../../../kernel/KeyedQueue";
import { limitImageSize } from "../../../media/limitImageSize";
import { largestUpload } from "../../../upload/uploadLimits";

const LARGEST_SIDE = 1024;

/** Large photos opened side by side would fill a phone's memory. */
const scaling = new KeyedQueue();

/** No face could be made or found that would take the picture. */
export class FaceMissing extends Error {}

/** One picture of a face: on the server, or on its way there. */
export class FacePhoto {
  readonly id: string = crypto.randomUUID();
  /** "refused" is a picture that no other try would bring there. */
  state: "uploading" | "uploaded" | "failed" | "refused" | "removing";
  /** What the server is sent, once it is small enough. */
  file: File | undefined = undefined;
  url: string | undefined;
  /** Why the server doesn't have it. */
  problem = "";

  /** An address stands for a picture that the face already has. */
  constructor(readonly source: File | string) {
    this.url = typeof source === "string" ? source : undefined;
    this.state = this.url ? "uploaded" : "uploading";
    makeAutoObservable(this, { source: false, file: observableRef });
  }

  /** Whether it was picked on this page. */
  get isPicked(): boolean {
    return typeof this.source !== "string";
  }

  get isBusy(): boolean {
    return this.state === "uploading" || this.state === "removing";
  }

  enter(state: FacePhoto["state"]): void {
    this.state = state;
  }

  /** `findFace` gives the face's id. It isn't asked for a file that is no picture. */
  async upload(findFace: () => Promise<string>): Promise<void> {
    this.enter("uploading");
    try {
      this.show(this.file ?? (await this.fit()));
      this.arrive(await this.send(await findFace()));
    } catch (error) {
      this.fail(error);
      throw error;
    }
  }

  /** Gives its address on the server, which takes it once however often it is sent. */
  send(faceId: string): Promise<string> {
    return uploadFaceImage(faceId, this.file!, this.id);
  }

  private fail(error: unknown): void {
    this.problem = messageOf(error);
    this.enter(isPassing(error) || error instanceof FaceMissing ? "failed" : "refused");
  }

  private fit(): Promise<File> {
    return scaling.run("", () =>
      limitImageSize(this.source as File, LARGEST_SIDE, largestUpload("face")),
    );
  }

  private show(file: File): void {
    this.file = file;
  }

  private arrive(url: string): void {
    this.url = url;
    this.enter("uploaded");
  }
}
