import { makeAutoObservable, observableRef, observableShallow } from "mobx";
import { messageOf } from "../../../api/ApiError";
import { ownerReturns } from "../../../api/ownerReturns";
import { session } from "../../../api/Session";
import { bestEffort } from "../../../kernel/bestEffort";
import type { Scope } from "../../../kernel/Scope";
import { filesInUse } from "../../../media/filesInUse";
import { postFiles } from "../../../media/postFiles";
import { storedMedia } from "../../../media/storedMedia";
import { networkReturns } from "../../../platform/networkReturns";
import { readLocalFile } from "../../../platform/readLocalFile";
import { madeSmaller, type PickedFile } from "../../../posts/publish/pickMedia";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { endingOf } from "../../../upload/fileTypes";
import { LocalFileError } from "../../../upload/LocalFileError";
import type { UploadOptions } from "../../../upload/sendFile";
import { isStorageError } from "../../../upload/storageReplies";
import { isNetworkRelatedUploadError } from "../../../upload/uploadErrors";
import { uploadFile } from "../../../upload/uploadFile";
import { LARGEST_UPLOAD_MB, largestUpload } from "../../../upload/uploadLimits";
import type { PictureLook } from "./ArticlePicture";
import { isOnPhone } from "./articleRules";

/** How long a server in trouble is left alone before the next try. */
const PAUSE_MS = 5000;

interface Upload {
  readonly name: string;
  readonly stop: AbortController;
}

/**
 * Uploads the pictures in an article's text. A picture keeps its name in the text after the upload, since a
 * new name would disturb the undo steps.
 */
export class ArrivingPictures {
  uploads: readonly Upload[] = [];
  /** What the uploads are waiting for, as a text for people. */
  obstacle: string | undefined = undefined;
  /** Where pictures lie now, by their names: the path of a file on the phone, or an address on the server. */
  readonly places = new Map<string, string>();
  readonly previews = new Map<string, string>();
  /** Resolves once the chosen pictures are stored on the phone, or storing them has failed. */
  kept: Promise<unknown> = Promise.resolve();
  /** The names of pictures by all their places so far, since one may be copied during its upload. */
  readonly #names = new Map<string, string>();
  readonly #chosen = new Map<string, PickedFile>();
  readonly #scope: Scope;
  readonly #refuse: (name: string) => void;

  /** `refuse` removes a picture from the text. */
  constructor(scope: Scope, refuse: (name: string) => void) {
    this.#scope = scope;
    this.#refuse = refuse;
    makeAutoObservable(this, {
      uploads: observableRef,
      places: observableShallow,
      previews: observableShallow,
      kept: false,
      placeOf: false,
      lookOf: false,
    });
  }

  /** Returns the name that stands for the picture in the text. */
  take(file: PickedFile): string {
    const name = `/chosen/${crypto.randomUUID()}`;
    this.#chosen.set(name, file);
    return name;
  }

  /** Gives undefined for a picture that can't be pasted, such as one on a foreign server. */
  takePasted(address: string): string | undefined {
    if (/^(data|blob):/.test(address)) {
      const file = fileAt(address);
      // Otherwise the browser would report an error if reading fails before anything waits for the file.
      bestEffort(file);
      return this.take(file);
    }
    const name = this.#names.get(address) ?? address;
    return isOnPhone(name) || storedMedia.isInOwnStorage(name) ? name : undefined;
  }

  placeOf(name: string): string {
    return this.places.get(name) ?? name;
  }

  lookOf(name: string): PictureLook {
    const place = this.placeOf(name);
    const note = isOnPhone(place) ? (this.obstacle ?? "上传中") : undefined;
    return { place, preview: this.previews.get(name), note };
  }

  get progress(): { current: number; total: number } | undefined {
    const total = this.uploads.length;
    const arrived = this.uploads.filter(({ name }) => !isOnPhone(this.placeOf(name)));
    return total > 0 ? { current: Math.min(arrived.length + 1, total), total } : undefined;
  }

  /**
   * Uploads the pictures that are still only on the phone, and cancels the uploads of those removed from the
   * text.
   */
  follow(names: readonly string[]): void {
    for (const { name, stop } of this.uploads) if (!names.includes(name)) stop.abort();
    this.uploads = this.uploads.filter(({ stop }) => !stop.signal.aborted);
    const isWaiting = (name: string) =>
      isOnPhone(this.placeOf(name)) && !this.uploads.some((upload) => upload.name === name);
    const fresh = [...new Set(names.filter(isWaiting))];
    if (fresh.length > 0) void this.bring(fresh);
  }

  private async bring(names: readonly string[]): Promise<void> {
    const uploads = names.map((name): Upload => ({ name, stop: new AbortController() }));
    this.setUploads([...this.uploads, ...uploads]);
    await Promise.all(uploads.map((upload) => this.bringOne(upload)));
    this.setUploads(this.uploads.filter((one) => !uploads.includes(one)));
  }

  private async bringOne({ name, stop }: Upload): Promise<void> {
    const signal = AbortSignal.any([this.#scope.signal, stop.signal]);
    try {
      const file = this.keep(name);
      this.kept = Promise.allSettled([this.kept, file]);
      const isTooLarge = (await file).size > largestUpload("picture");
      if (!isTooLarge) return await this.send(name, signal);
      this.giveUp(name, `从相册中发表的图片不能超过${LARGEST_UPLOAD_MB.picture}MB`);
    } catch (error) {
      // After the page has closed, the picture stays in the draft.
      if (!signal.aborted) this.giveUp(name, `图片上传失败：${messageOf(error)}`);
    }
  }

  private giveUp(name: string, reason: string): void {
    CustomSnackBar.showCenterToast(reason);
    this.#refuse(name);
  }

  private async keep(name: string): Promise<File> {
    const chosen = await (name.startsWith("data:") ? fileAt(name) : this.#chosen.get(name));
    const known = this.placeOf(name);
    const file = chosen ?? (await readLocalFile(known));
    if (!file) throw new LocalFileError("找不到可上传的本地文件");
    if (!this.previews.has(name)) {
      const preview = URL.createObjectURL(file);
      this.#scope.add(() => URL.revokeObjectURL(preview));
      this.setPreview(name, preview);
    }
    if (!chosen) this.#scope.add(filesInUse.hold(known));
    else if (!this.places.has(name)) {
      const fileName = `${crypto.randomUUID()}.${endingOf(file.name)}`;
      this.setPlace(name, await postFiles.keep(fileName, file, this.#scope));
    }
    return file;
  }

  /** Tries until the picture has arrived, and rejects only if the picture itself is at fault. */
  private async send(name: string, signal: AbortSignal): Promise<void> {
    while (isOnPhone(this.placeOf(name))) {
      try {
        const onSendProgress = () => this.setObstacle(undefined);
        this.setPlace(name, await uploadPicture(this.placeOf(name), { signal, onSendProgress }));
      } catch (error) {
        if (signal.aborted || isRefusal(error)) throw error;
        this.setObstacle(obstacleIn(error));
        if (session.isAuthenticated) await networkReturns(signal, PAUSE_MS);
        else {
          await ownerReturns(signal);
          this.setObstacle(undefined);
        }
      }
    }
  }

  private setUploads(uploads: readonly Upload[]): void {
    this.uploads = uploads;
  }

  private setObstacle(obstacle: string | undefined): void {
    this.obstacle = obstacle;
  }

  private setPlace(name: string, place: string): void {
    this.places.set(name, place);
    this.#names.set(place, name);
  }

  private setPreview(name: string, preview: string): void {
    this.previews.set(name, preview);
  }
}

const isRefusal = (error: unknown) =>
  error instanceof LocalFileError || isStorageError(error, "EntityTooLarge");

function obstacleIn(error: unknown): string {
  if (!session.isAuthenticated) return "登录后自动继续";
  return isNetworkRelatedUploadError(error) ? "网络不可用，恢复后自动继续" : messageOf(error);
}

async function uploadPicture(path: string, options: UploadOptions): Promise<string> {
  const file = await readLocalFile(path);
  if (!file) throw new LocalFileError("找不到可上传的本地文件");
  return uploadFile(file, options);
}

async function fileAt(address: string): Promise<File> {
  const content = await (await fetch(address)).blob();
  URL.revokeObjectURL(address);
  const { type } = content;
  return madeSmaller(new File([content], `pasted.${type.split("/")[1]}`, { type }));
}
