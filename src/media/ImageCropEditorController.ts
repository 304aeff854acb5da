/*
 * Loads one picture for a crop editor and turns a chosen part of it into a file. `state` guards
 * the order: it leaves "loading" for "ready" or "failed", and `crop` does nothing unless it is
 * "ready". The file goes through the caller's `deliver`, which decides whether the crop counts as
 * done.
 */
import { makeAutoObservable, observableRef, runInAction } from "mobx";
import { messageOf } from "../api/ApiError";
import { now } from "../kernel/clock";
import { Scope } from "../kernel/Scope";
import { CustomSnackBar } from "../ui/CustomSnackBar";
import { type Crop, cropPicture } from "./cropPicture";
import { loadImage } from "./loadImage";

export class ImageCropEditorController {
  readonly scope = new Scope();
  readonly isBegun = true;
  /** The page closes without asking. */
  readonly isKept = true;
  readonly #source: Blob | string;
  state: "loading" | "ready" | "cropping" | "failed" = "loading";
  image: HTMLImageElement | undefined = undefined;

  constructor(source: Blob | string) {
    this.#source = source;
    makeAutoObservable(this, { image: observableRef });
  }

  onOpen(): void {
    void this.load();
  }

  async crop(crop: Crop, deliver: (part: File) => Promise<boolean>): Promise<File | undefined> {
    if (!this.image || this.state !== "ready") return undefined;
    this.state = "cropping";
    try {
      const content = await cropPicture(this.image, crop);
      const name = `nimbo_image_crop_${now()}.png`;
      const part = new File([content], name, { type: content.type });
      if (await deliver(part)) return part;
    } catch (error) {
      CustomSnackBar.showCenterToast(`裁剪失败：${messageOf(error)}`);
    }
    // Reached when `deliver` returns false or a step throws. After a delivery that succeeds, the
    // state stays "cropping", so a second call ends at the guard above.
    runInAction(() => (this.state = "ready"));
    return undefined;
  }

  private async load(): Promise<void> {
    const image = await loadImage(this.#source).catch(() => undefined);
    // Once the scope has ended, neither the toast nor the new state may appear.
    if (this.scope.ended) return;
    if (!image) CustomSnackBar.showCenterToast("图片加载失败");
    runInAction(() => {
      this.image = image;
      this.state = image ? "ready" : "failed";
    });
  }
}
