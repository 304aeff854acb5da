import { makeAutoObservable, observableRef, observableShallow } from "mobx";
import { messageOf } from "../../../api/ApiError";
import { bestEffort } from "../../../kernel/bestEffort";
import type { Scope } from "../../../kernel/Scope";
import { filesInUse } from "../../../media/filesInUse";
import { postFiles } from "../../../media/postFiles";
import { storedMedia } from "../../../media/storedMedia";
import { readLocalFile } from "../../../platform/readLocalFile";
import { madeSmaller, type PickedFile } from "../../../posts/publish/pickMedia";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { endingOf } from "../../../upload/fileTypes";
import { retryOnline } from "../../../upload/retryOnline";
import { LocalFileError } from "../../../upload/LocalFileError";
import { uploadFile } from "../../../upload/uploadFile";
import { LARGEST_UPLOAD_MB, largestUpload } from "../../../upload/uploadLimits";
import type { PictureLook } from "./ArticlePicture";
import { isOnPhone } from "./articleRules";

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
  isOffline = false;
  /** Where pictures lie now, by their names: the path of a file on the phone, or an address on the server. */
  readonly places = new Map<string, string>();
  readonly previews = new Map<string, string>();
  /** Resolves once the chosen pictures are stored on the phone, or storing them has failed. */
  kept: Promise<unknown> = Promise.resolve();
  readonly #chosen = new Map<string, PickedFile>();
  readonly #scope: Scope;
  readonly #refuse: (names: readonly string[]) => void;

  /** `refuse` removes pictures from the text. */
  constructor(scope: Scope, refuse: (names: readonly string[]) => void) {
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
    return isOnPhone(address) || storedMedia.isInOwnStorage(address) ? address : undefined;
  }

  placeOf(name: string): string {
    return this.places.get(name) ?? name;
  }

  lookOf(name: string): PictureLook {
    const isComing = isOnPhone(this.placeOf(name));
    const note = this.isOffline ? "网络不可用，恢复后自动继续" : "上传中";
    return { preview: this.previews.get(name), note: isComing ? note : undefined };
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

  /** Uploads these pictures. If one fails, all of them are removed from the text. */
  private async bring(names: readonly string[]): Promise<void> {
    const uploads = names.map((name): Upload => ({ name, stop: new AbortController() }));
    this.setUploads([...this.uploads, ...uploads]);
    try {
      const files = Promise.all(names.map((name) => this.keep(name)));
      this.kept = Promise.allSettled([this.kept, files]);
      const isTooLarge = (await files).some(({ size }) => size > largestUpload("picture"));
      if (isTooLarge)
        this.giveUp(names, `从相册中发表的图片不能超过${LARGEST_UPLOAD_MB.picture}MB`);
      else for (const upload of uploads) await this.send(upload);
    } catch (error) {
      this.giveUp(names, `图片上传失败：${messageOf(error)}`);
    }
    this.setUploads(this.uploads.filter((one) => !uploads.includes(one)));
  }

  private giveUp(names: readonly string[], reason: string): void {
    // After the page has closed, the pictures stay in the draft.
    if (this.#scope.ended) return;
    CustomSnackBar.showCenterToast(reason);
    this.#refuse(names);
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

  private async send({ name, stop }: Upload): Promise<void> {
    const signal = AbortSignal.any([this.#scope.signal, stop.signal]);
    const upload = () => {
      this.setOffline(false);
      return uploadPicture(this.placeOf(name), signal);
    };
    try {
      this.setPlace(name, await retryOnline(upload, signal, () => this.setOffline(true)));
    } catch (error) {
      if (!stop.signal.aborted) throw error;
    }
  }

  private setUploads(uploads: readonly Upload[]): void {
    this.uploads = uploads;
  }

  private setOffline(isOffline: boolean): void {
    this.isOffline = isOffline;
  }

  private setPlace(name: string, place: string): void {
    this.places.set(name, place);
  }

  private setPreview(name: string, preview: string): void {
    this.previews.set(name, preview);
  }
}

async function uploadPicture(path: string, signal: AbortSignal): Promise<string> {
  const file = await readLocalFile(path);
  if (!file) throw new LocalFileError("找不到可上传的本地文件");
  return uploadFile(file, { signal });
}

async function fileAt(address: string): Promise<File> {
  const content = await (await fetch(address)).blob();
  URL.revokeObjectURL(address);
  const { type } = content;
  return madeSmaller(new File([content], `pasted.${type.split("/")[1]}`, { type }));
}
