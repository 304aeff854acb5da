/*
 * Carries one picture or video of a post from the moment it is chosen until it is uploaded.
 * Callers run begin() first, which stores a new file on the phone and looks for a video cover, and
 * later upload() or retry(). What is learned on the way is merged into `plain` by change(), while
 * `work` and `progress` tell the view what is going on. The file holds, the storing and the upload
 * share one scope, which end() closes.
 */
import { makeAutoObservable, observableRef } from "mobx";
import { messageOf } from "../../../api/ApiError";
import { session } from "../../../api/Session";
import { bestEffort } from "../../../kernel/bestEffort";
import { Scope } from "../../../kernel/Scope";
import { filesInUse } from "../../../media/filesInUse";
import { postFiles } from "../../../media/postFiles";
import { AT_REST } from "../../../media/placement";
import { shouldShowVideoUploadRetryOverlay } from "../../../upload/uploadErrors";
import { readLocalFile } from "../../../platform/readLocalFile";
import type { PickedFile } from "../../../posts/publish/pickMedia";
import { uploadItem } from "../../../posts/publish/publishPost";
import type { PublishItem } from "../../../posts/publish/PublishRequest";
import { videoCover } from "../../../posts/publish/videoCover";
import { endingOf } from "../../../upload/fileTypes";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import type { Chosen } from "../chooseMedia";

export class MediaItem {
  work: "preparing" | "uploading" | undefined = undefined;
  /** From 0 to 1. */
  progress = 0;
  /** Resolves once the file is stored on the phone. */
  prepared: Promise<void> = Promise.resolve();
  /** Ends when the item has left the post for good, or when the editor closes. */
  readonly #scope = new Scope();
  readonly #file: PickedFile | undefined;

  /** `plain` is what is known of the item so far. `file` has yet to be stored on the phone. */
  constructor(
    public plain: PublishItem,
    file?: PickedFile,
  ) {
    this.#file = file;
    // MobX notices only a replaced `plain`, not a field set inside it, so changes must go through
    // change(). `prepared` stays a bare promise for MediaList to wait on.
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

  /** Whether the video is to be offered for another upload. */
  get hasFailed(): boolean {
    return !this.work && this.plain.hasFailed === true;
  }

  change(changes: Partial<PublishItem>): void {
    this.plain = { ...this.plain, ...changes };
    this.hold(changes);
  }

  /** Rejects if a new file can't be read or stored. */
  async begin(): Promise<void> {
    this.hold(this.plain);
    // `prepared` is assigned before begin() first gives way, so a caller that reads it right after
    // calling begin() gets this promise and not the resolved default.
    if (this.#file) await (this.prepared = this.prepare(this.#file));
    if (this.isVideo && !this.plain.cover) bestEffort(this.findCover());
  }

  async upload(): Promise<void> {
    this.show("uploading");
    const onProgress = (share: number) => this.setProgress(share);
    try {
      // If uploadItem throws, change() is skipped, so a `hasFailed` from before stays and shows
      // again once `work` is cleared.
      this.change(await uploadItem(this.plain, this.#scope.signal, onProgress));
    } finally {
      this.show(undefined);
    }
  }

  async retry(): Promise<void> {
    if (!session.requireLogin()) return;
    try {
      await this.upload();
    } catch (error) {
      if (this.#scope.ended || shouldShowVideoUploadRetryOverlay(error)) return;
      // Any other error withdraws the offer to retry, and a toast gives the reason instead.
      this.change({ hasFailed: undefined });
      CustomSnackBar.showCenterToast(`上传失败：${messageOf(error)}`);
    }
  }

  end(): void {
    this.#scope.end();
  }

  private async prepare(picked: PickedFile): Promise<void> {
    this.show("preparing");
    const file = await picked;
    const name = `${this.plain.id}.${endingOf(file.name)}`;
    // The path is set before `work` is cleared, so no view sees an item that is ready but has no
    // file.
    this.change({ path: await postFiles.keep(name, file, this.#scope) });
    this.show(undefined);
  }

  /** Takes the first frame as the video's cover until the author chooses another one. */
  private async findCover(): Promise<void> {
    const { id, path } = this.plain;
    const file = await (this.#file ?? (path ? readLocalFile(path) : undefined));
    const frame = await videoCover(file);
    if (!frame) return;
    const cover = await postFiles.keep(`${id}-cover.jpg`, frame, this.#scope);
    // Finding and storing the frame takes time, in which the author may have chosen a cover or the
    // item may have ended.
    if (this.plain.cover || this.#scope.ended) return;
    this.change({ cover, coverCut: { frame: 0, place: AT_REST } });
  }

  private show(work: MediaItem["work"]): void {
    this.work = work;
    this.progress = 0;
  }

  private setProgress(progress: number): void {
    this.progress = progress;
  }

  private hold({ path, cover }: Partial<PublishItem>): void {
    // Only places on the phone start with a slash and need a hold. A replaced cover stays held as
    // well, since nothing here lets go before the scope ends.
    for (const place of [path, cover])
      if (place?.startsWith("/")) this.#scope.add(filesInUse.hold(place));
  }
}
