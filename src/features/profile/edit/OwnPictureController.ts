/*
 * Changes or downloads one of the person's own pictures, the avatar or the background. A change
 * runs from permission and picking through shrinking to the crop editor, which gets `send` to
 * deliver the result; `send` uploads the picture and stores its address in the profile. The
 * address shown is read from the shared profile, so no copy of it is kept here.
 */
import { makeAutoObservable } from "mobx";
import { messageOf, outcomeIn } from "../../../api/ApiError";
import { now } from "../../../kernel/clock";
import { OneAtATime } from "../../../kernel/OneAtATime";
import { Scope } from "../../../kernel/Scope";
import { fetchFile } from "../../../media/downloadFile";
import { endingOfAddress } from "../../../media/endingOfAddress";
import { limitImageSize } from "../../../media/limitImageSize";
import { precacheImages } from "../../../media/precacheImages";
import { openImageCropEditor } from "../../../media/ImageCropEditorPage";
import { picker } from "../../../platform/picker";
import { saveToDevice } from "../../../media/saveToDevice";
import { uploadFile } from "../../../upload/uploadFile";
import { changeOwnProfile } from "../../../services/changeOwnProfile";
import { ownProfile } from "../../../services/ownProfile";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { PermissionHelper } from "../../../ui/PermissionHelper";
import { showLoading } from "../../../ui/showLoading";
import { drawSolidBackground } from "./solidBackground";

/**
 * The keys serve as the names of profile fields too, for reading the address and for storing it,
 * so they must match the profile.
 */
const PICTURES = {
  avatarUrl: {
    crop: { title: "裁剪头像", shape: "circle" },
    changed: "头像已更新",
    explain: (failure: unknown) => messageOf(failure, "上传失败，请重试"),
  },
  backgroundUrl: {
    crop: { title: "裁剪背景图", aspectRatio: 0.75 },
    changed: "背景图已更新",
    explain: () => "更换背景图失败",
  },
} as const;

const toast = (text: string) => CustomSnackBar.showCenterToast(text);

export class OwnPictureController {
  readonly scope = new Scope();
  readonly isKept = true;
  readonly #field: keyof typeof PICTURES;
  readonly #deeds = new OneAtATime();

  constructor(field: keyof typeof PICTURES) {
    this.#field = field;
    // The binding is needed because `send` is handed to the crop editor as a bare function and
    // would otherwise lose `this`.
    makeAutoObservable(this, {}, { autoBind: true });
  }

  /**
   * Empty both while no profile is loaded and when the profile has no such picture; the pages show
   * their substitute for either.
   */
  get url(): string {
    return ownProfile.current?.[this.#field] ?? "";
  }

  get isBusy(): boolean {
    return this.#deeds.isBusy;
  }

  onOpen(): void {
    void ownProfile.refresh();
  }

  change(): Promise<void> {
    return this.#deeds.run(async () => {
      if (!(await PermissionHelper.ensureGalleryReadWithRationale())) return;
      const picked = await picker.pickImage();
      if (!picked || this.scope.ended) return;
      const uncover = showLoading("正在处理图片...");
      // A failure becomes undefined here, and the loading cover goes away in both cases before the
      // result is looked at.
      const source = await limitImageSize(picked)
        .catch(() => undefined)
        .finally(uncover);
      // The person may have left during the wait. Testing this first keeps both the failure
      // message and the crop editor from appearing afterwards.
      if (this.scope.ended) return;
      if (!source) return toast("图片处理失败，请重选或检查 iCloud 是否已下载");
      const { crop } = PICTURES[this.#field];
      await openImageCropEditor({ source, ...crop, deliver: this.send });
    });
  }

  download(): Promise<void> {
    return this.#deeds.run(async () => {
      const uncover = showLoading("保存中");
      try {
        // Without an address there is no file to fetch, so the background is drawn.
        const content = this.url ? await fetchFile(this.url) : await drawSolidBackground();
        const name = `my_background_${now()}${endingOfAddress(this.url, ".png")}`;
        if (await saveToDevice(content, name)) toast("下载成功");
      } catch {
        toast("保存失败");
      } finally {
        uncover();
      }
    });
  }

  /**
   * Returns whether the picture was stored, for the editor that calls it. The profile is changed
   * last, so if the upload or the preloading throws, it keeps its former address.
   */
  private async send(picture: File): Promise<boolean> {
    const { changed, explain } = PICTURES[this.#field];
    const uncover = showLoading("上传中");
    try {
      const url = await uploadFile(picture, { isUrgent: true });
      // Loads the picture first, so that the page changes to it without a gap.
      await precacheImages([url], "whole");
      await changeOwnProfile({ [this.#field]: url });
      toast(changed);
      return true;
    } catch (failure) {
      toast(outcomeIn(failure) ?? explain(failure));
      return false;
    } finally {
      uncover();
    }
  }
}
