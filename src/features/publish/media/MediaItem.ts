import { makeAutoObservable, observableRef } from "mobx";
import { messageOf } from "../../../api/ApiError";
import { session } from "../../../api/Session";
import { bestEffort } from "../../../kernel/bestEffort";
import { Scope } from "../../../kernel/Scope";
import { filesInUse } from "../../../media/filesInUse";
import { postFiles } from "../../../media/postFiles";
import { AT_REST } from "../../../media/placement";
import {
  isNetworkRelatedUploadError,
  LocalFileError,
  shouldShowVideoUploadRetryOverlay,
} from "../../../upload/uploadErrors";
import { readLocalFile } from "../../../platform/readLocalFile";
import { fileToUpload } from "../../../upload/fileToUpload";
import type { PickedFile } from "../../../posts/publish/pickMedia";
import type { PublishItem } from "../../../posts/publish/PublishRequest";
import { videoCover } from "../../../posts/publish/videoCover";
import { endingOf } from "../../../upload/fileTypes";
import { uploadFile } from "../../../upload/uploadFile";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import type { Chosen } from "../chooseMedia";

/** Files are uploaded while the person writes, or else on publishing. */
export class MediaItem {
  state: "preparing" | "idle" | "uploading" | "failed" = "idle";
  /** From 0 to 1. */
  progress = 0;
  /** Resolves once the file is stored on the phone. */
  prepared: Promise<void> = Promise.resolve();
  /** Ends when the item has left the post for good, or when the editor closes. */
  readonly #scope = new Scope();
  #upload: Promise<void> | undefined;
  readonly #file: PickedFile | undefined;

  /** `plain` is what is known of the item so far. `file` has yet to be stored on the phone. */
  constructor(
    public plain: PublishItem,
    file?: PickedFile,
  ) {
    this.#file = file;
    makeAutoObservable(this, { prepared: false, plain: observableRef });
  }

  static of(chosen: Chosen): MediaItem {
    const { kind } = chosen;
    const item = { id: crypto.randomUUID(), kind };
    if ("file" in chosen) return new MediaItem(item, chosen.file);
    return new MediaItem({ ...item, url: chosen.url, cover: chosen.cover, isGenerated: true });
  }

  get isVideo(): boolean {
    return this.plain.kind === "video";
  }

  change(changes: Partial<PublishItem>): void {
    this.plain = { ...this.plain, ...changes };
    this.hold(changes);
  }

  /** Rejects if a new file can't be read or stored, but not if its upload fails. */
  async begin(): Promise<void> {
    this.hold(this.plain);
    if (this.#file) await (this.prepared = this.prepare(this.#file));
    if (this.isVideo && !this.plain.cover) bestEffort(this.findCover());
    await this.upload();
  }

  async upload(): Promise<void> {
    const { path, url } = this.plain;
    if (!path || url || !session.isAuthenticated) return;
    this.#upload ??= this.send(path).finally(() => (this.#upload = undefined));
    await this.#upload;
  }

  end(): void {
    this.#scope.end();
  }

  private async send(path: string): Promise<void> {
    this.show("uploading");
    try {
      const file = await fileToUpload(path);
      if (!file) throw new LocalFileError("找不到可上传的本地文件");
      const { fileUrl } = await uploadFile(file, {
        signal: this.#scope.signal,
        onSendProgress: (sent, total) => this.setProgress(sent / total),
      });
      this.change({ url: fileUrl });
      this.show("idle");
    } catch (error) {
      if (!this.#scope.ended) this.fail(error);
    }
  }

  private async prepare(picked: PickedFile): Promise<void> {
    this.state = "preparing";
    const file = await picked;
    const name = `${this.plain.id}.${endingOf(file.name)}`;
    this.change({ path: await postFiles.keep(name, file, this.#scope) });
    this.show("idle");
  }

  /** Takes the first frame as the video's cover until the author chooses another one. */
  private async findCover(): Promise<void> {
    const { id, path } = this.plain;
    const file = await (this.#file ?? (path ? readLocalFile(path) : undefined));
    const frame = await videoCover(file);
    if (!frame) return;
    const cover = await postFiles.keep(`${id}-cover.jpg`, frame, this.#scope);
    if (this.plain.cover || this.#scope.ended) return;
    this.change({ cover, coverCut: { frame: 0, place: AT_REST } });
  }

  private show(state: MediaItem["state"]): void {
    this.state = state;
    this.progress = 0;
  }

  private setProgress(progress: number): void {
    this.progress = progress;
  }

  /** A picture whose upload has failed is uploaded again when the post is published. */
  private fail(error: unknown): void {
    const offersRetry = this.isVideo && shouldShowVideoUploadRetryOverlay(error);
    this.show(offersRetry ? "failed" : "idle");
    if (offersRetry || isNetworkRelatedUploadError(error)) return;
    const problem = this.isVideo ? "上传失败" : "图片上传失败";
    CustomSnackBar.showCenterToast(`${problem}：${messageOf(error)}`);
  }

  private hold({ path, cover }: Partial<PublishItem>): void {
    for (const place of [path, cover])
      if (place?.startsWith("/")) this.#scope.add(filesInUse.hold(place));
  }
}
