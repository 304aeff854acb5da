/*
 * Holds the state of choosing a video's cover: the frames taken from the video, an optional album
 * picture, and which of them is selected. Every selection goes through `choose`, which resets the
 * placement and has `show` load the picture. Frames arrive one after another from `loadFrames`, so
 * a selected frame may not exist yet; it is shown once it arrives. `finish` cuts the visible part
 * and returns the new cover together with what is needed to reopen the same cut.
 */
import { makeAutoObservable, observableRef, observableShallow, runInAction } from "mobx";
import { messageOf } from "../../../api/ApiError";
import { now } from "../../../kernel/clock";
import { Scope } from "../../../kernel/Scope";
import type { CropView } from "../../../media/CropArea";
import { cropPicture } from "../../../media/cropPicture";
import { loadImage } from "../../../media/loadImage";
import { AT_REST, type Placement, scaledBy } from "../../../media/placement";
import { postFiles } from "../../../media/postFiles";
import { videoFrames } from "../../../media/videoFrames";
import { picker } from "../../../platform/picker";
import { readLocalFile } from "../../../platform/readLocalFile";
import type { PublishItem } from "../../../posts/publish/PublishRequest";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";

/**
 * The number of frames asked of the video, which may yield fewer; the strip also divides its width
 * by it.
 */
export const FRAMES = 8;
export const COVER = { width: 720, height: 960 };
/**
 * Smaller changes of the picture's place or scale don't count. Places are measured in widths of the crop
 * frame.
 */
const MOVED = 0.002;

export type NewCover = Pick<PublishItem, "cover" | "coverCut">;

type Choice = { readonly frame: number } | "album";

export class CoverEditorController {
  readonly scope = new Scope();
  readonly #item: PublishItem;
  /** While an album picture is selected, a swipe along the frames continues from this frame. */
  lastFrame = 0;
  frames: Blob[] = [];
  isLoading = true;
  isCutting = false;
  /** A picture chosen from the album, or the video's former cover if there is no `coverCut`. */
  album: Blob | string | undefined = undefined;
  choice: Choice = { frame: 0 };
  image: HTMLImageElement | undefined = undefined;
  hasFailed = false;
  /** Where the picture lies at first, in widths of the crop frame. */
  place: Placement = AT_REST;
  /**
   * Stays true once anything was selected, even if the person returns to the first choice.
   */
  #hasChosen = false;

  /**
   * With a `coverCut` the editor reopens the frame and its placement; with just a cover it treats
   * that as an album picture; otherwise it starts at the first frame.
   */
  constructor(item: PublishItem) {
    this.#item = item;
    const { cover, coverCut } = item;
    if (coverCut) {
      this.choice = { frame: coverCut.frame };
      this.place = coverCut.place;
    } else if (cover) {
      this.album = cover;
      this.choice = "album";
    }
    makeAutoObservable(this, {
      frames: observableShallow,
      album: observableRef,
      choice: observableRef,
      image: observableRef,
      place: observableRef,
    });
  }

  onOpen(): void {
    // An album picture needn't wait for the video, while a frame is shown by `loadFrames`.
    if (this.album) void this.show();
    void this.loadFrames();
  }

  get frame(): number | undefined {
    return this.choice === "album" ? undefined : this.choice.frame;
  }

  /**
   * Keeps the index within the frames loaded so far: 6 becomes 2 when there are three. With no
   * frames the result is -1 and nothing happens.
   */
  chooseFrame(index: number): void {
    const frame = Math.min(Math.max(index, 0), this.frames.length - 1);
    if (frame >= 0 && frame !== this.frame) this.choose({ frame });
  }

  async chooseAlbum(): Promise<void> {
    // The first press returns to the album picture already at hand; a press while it is selected
    // opens the picker for another.
    if (this.album && this.choice !== "album") return this.choose("album");
    try {
      const picked = await picker.pickImage();
      if (!picked || this.scope.ended) return;
      runInAction(() => (this.album = picked));
      this.choose("album");
    } catch (error) {
      CustomSnackBar.showCenterToast(`选择封面失败：${messageOf(error)}`);
    }
  }

  clearAlbum(): void {
    this.album = undefined;
    this.choose({ frame: 0 });
  }

  /** Returns "unchanged" if the person has changed nothing, and undefined after a failure. */
  async finish({ shown }: CropView): Promise<NewCover | "unchanged" | undefined> {
    // The view reports the place in pixels. Divided by the frame's width it can be compared with
    // `this.place` and reused on a screen of another size: 36 pixels in a frame of 360 become 0.1.
    const place = scaledBy(1 / shown.frame.width, shown.place);
    // Comes before the check for a picture, so someone who touched nothing can finish even if none
    // has loaded.
    if (!this.#hasChosen && !isMoved(this.place, place)) return "unchanged";
    if (!this.image) {
      CustomSnackBar.showCenterToast("请选择封面");
      return undefined;
    }
    this.isCutting = true;
    try {
      const crop = { shape: "rectangle", outputWidth: COVER.width, ...shown } as const;
      const name = `nimbo_post_cover_crop_${now()}.png`;
      const cover = await postFiles.keep(name, await cropPicture(this.image, crop), this.scope);
      // For an album picture `frame` is undefined and no `coverCut` is returned, which makes the
      // constructor open this cover as an album picture next time.
      const { frame } = this;
      return {
        cover,
        coverCut: frame === undefined ? undefined : { frame, place },
      };
    } catch (error) {
      CustomSnackBar.showCenterToast(`截图失败：${messageOf(error)}`);
      return undefined;
    } finally {
      runInAction(() => (this.isCutting = false));
    }
  }

  private choose(choice: Choice): void {
    // Must run before `choice` changes, because `frame` is derived from it.
    this.lastFrame = this.frame ?? this.lastFrame;
    this.choice = choice;
    this.place = AT_REST;
    this.#hasChosen = true;
    void this.show();
  }

  private async loadFrames(): Promise<void> {
    try {
      const video = await this.video();
      if (!video) return CustomSnackBar.showCenterToast("视频无效，无法选择封面");
      for await (const frame of videoFrames(video, FRAMES, this.scope.signal)) {
        if (this.scope.ended) return;
        runInAction(() => this.frames.push(frame));
        // Frame 3 is ready when the list reaches a length of 4, so the selected picture appears
        // without waiting for the rest.
        if (this.frame === this.frames.length - 1) void this.show();
      }
      if (!this.scope.ended) this.closeGap();
    } catch (error) {
      if (!this.scope.ended) CustomSnackBar.showCenterToast(`封面帧生成失败：${messageOf(error)}`);
    } finally {
      runInAction(() => (this.isLoading = false));
    }
  }

  /**
   * Handles a video that gave fewer frames than expected: if frame 7 was selected but just five
   * came, frame 4 replaces it. An album selection is left alone.
   */
  private closeGap(): void {
    const last = this.frames.length - 1;
    if (last < 0) return CustomSnackBar.showCenterToast("封面帧生成失败");
    if ((this.frame ?? 0) <= last) return;
    this.choice = { frame: last };
    void this.show();
  }

  private async video(): Promise<Blob | string | undefined> {
    const { path, url } = this.#item;
    // The local file comes first; the address serves if there is no path or the file can't be
    // found.
    return (path && (await readLocalFile(path))) || url;
  }

  private async show(): Promise<void> {
    const { choice } = this;
    const source = choice === "album" ? this.album : this.frames[choice.frame];
    const image = source && (await load(source).catch(() => undefined));
    // Loading takes time, so a result is dropped if another frame has been selected meanwhile or
    // the editor has closed.
    if (this.scope.ended || choice !== this.choice) return;
    runInAction(() => {
      this.image = image || undefined;
      // A frame that hasn't arrived has no source and doesn't count as a failure.
      this.hasFailed = source !== undefined && !image;
    });
  }
}

/**
 * A string may name a local file or be an address, so it is tried as a file first.
 */
async function load(source: Blob | string): Promise<HTMLImageElement> {
  const file = typeof source === "string" ? await readLocalFile(source) : source;
  return loadImage(file ?? source);
}

/**
 * Sideways and vertical shifts count together: 0.001 in both directions gives about 0.0014, which
 * is still unmoved.
 */
const isMoved = (from: Placement, to: Placement) =>
  Math.hypot(from.x - to.x, from.y - to.y) > MOVED || Math.abs(from.scale - to.scale) > MOVED;
