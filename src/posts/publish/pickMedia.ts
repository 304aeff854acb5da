/*
 * Lets a person take, record or choose pictures and videos for a post. The platform's picker runs
 * through `orTell`, which shows a failure as a toast and gives `undefined`, so callers see a
 * failure as if nothing was picked. Pictures are then made smaller, except by the two functions
 * for large ones, and videos must pass `problemWith`. `pickMediaForPublish` joins these ways in
 * one sheet.
 */
import { messageOf } from "../../api/ApiError";
import { bestEffort } from "../../kernel/bestEffort";
import { KeyedQueue } from "../../kernel/KeyedQueue";
import { limitImageSize } from "../../media/limitImageSize";
import { localFileLooksLikeVideoContainer } from "../../media/videoContainer";
import { picker } from "../../platform/picker";
import { ActionSheet } from "../../ui/ActionSheet";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { mediaTypeOf } from "../../upload/fileTypes";
import { largestUpload } from "../../upload/uploadLimits";

/** A picture from the album comes as a promise, since it is still being made smaller. */
export type PickedFile = File | Promise<File>;

export interface PickedMediaResult {
  readonly images: readonly PickedFile[];
  readonly videos: readonly File[];
}

const LONGEST_RECORDING = 60;
const LONGEST_VIDEO = 600;
const PATIENCE_MS = 5000;

export async function pickMediaForPublish(
  maxImages: number,
  { videoOnly = false } = {},
): Promise<PickedMediaResult | undefined> {
  const album = { label: "选择视频", value: async () => videosOf(await pickVideo()) };
  const choices = [
    { label: "拍照", value: async () => imagesOf(await takePhoto()) },
    { label: "录制视频", value: async () => videosOf(await recordVideo()) },
    { label: "选择图片", value: async () => imagesOf(...(await pickImages(maxImages))) },
    album,
  ];
  // The sheet gives back a function and not a result, so a picker starts only after its entry is
  // chosen. Without a choice there is nothing to call.
  const pick = await ActionSheet.show(videoOnly ? [album] : choices, "选择媒体");
  const picked = await pick?.();
  // An empty result counts as no choice, so callers needn't check for empty lists.
  return picked && picked.images.length + picked.videos.length > 0 ? picked : undefined;
}

export async function takePhoto(): Promise<File | undefined> {
  const [photo] = await takeLargePhoto();
  // Waits for the smaller picture, unlike `pickImages`, so a failure to make it is told here as
  // well.
  return photo && orTell("拍照失败", () => madeSmaller(photo));
}

export async function pickImages(maximum: number): Promise<Promise<File>[]> {
  return (await pickLargeImages(maximum)).map(madeSmaller);
}

export async function takeLargePhoto(): Promise<File[]> {
  return (await orTell("拍照失败", picker.takePhoto)) ?? [];
}

export async function pickLargeImages(maximum: number): Promise<File[]> {
  // The picker learns only whether several pictures are allowed, so the limit is kept below: with
  // a maximum of 3 and 5 chosen, a toast appears and the first 3 are used.
  const pick = () => picker.pickImages(maximum > 1);
  const images = (await orTell("选择图片失败", pick)) ?? [];
  if (images.length > maximum) CustomSnackBar.showCenterToast(`最多选择${maximum}张图片`);
  return images.slice(0, maximum);
}

export async function recordVideo(): Promise<File | undefined> {
  return ifUsable(await orTell("录制视频失败", picker.recordVideo), LONGEST_RECORDING);
}

export async function pickVideo(): Promise<File | undefined> {
  return ifUsable(await orTell("选择视频失败", picker.pickVideo), LONGEST_VIDEO);
}

const imagesOf = (...files: (PickedFile | undefined)[]): PickedMediaResult => ({
  images: present(files),
  videos: [],
});
const videosOf = (...files: (File | undefined)[]): PickedMediaResult => ({
  images: [],
  videos: present(files),
});
const present = <T>(files: readonly (T | undefined)[]) =>
  files.filter((file) => file !== undefined);

async function orTell<T>(problem: string, pick: () => Promise<T>): Promise<T | undefined> {
  try {
    return await pick();
  } catch (error) {
    CustomSnackBar.showCenterToast(`${problem}：${messageOf(error)}`);
    return undefined;
  }
}

const drawing = new KeyedQueue();

/** Works on one picture at a time, since several would take too much memory. */
export function madeSmaller(image: File): Promise<File> {
  // All pictures share one key, which is what makes them wait for one another.
  const smaller = drawing.run("", () =>
    limitImageSize(image, { maxBytes: largestUpload("picture") }),
  );
  // If `smaller` fails before anybody awaits it, the browser would report an unhandled error.
  bestEffort(smaller);
  return smaller;
}

async function ifUsable(video: File | undefined, longest: number): Promise<File | undefined> {
  const problem = video && (await problemWith(video, longest));
  // True for a usable video and also for none at all, so a failed pick doesn't cause a second
  // toast.
  if (!problem) return video;
  CustomSnackBar.showCenterToast(problem);
  return undefined;
}

async function problemWith(video: File, longest: number): Promise<string | undefined> {
  const type = mediaTypeOf(video.name);
  if (type?.startsWith("image/")) return "请选择视频文件";
  const isVideo = type?.startsWith("video/");
  // The file itself is looked at only if its name already suggests a video. An unknown type is
  // refused like a wrong container.
  if (!isVideo || !(await localFileLooksLikeVideoContainer(video))) return "不支持的视频格式";
  // An unknown duration counts as 0, so a video isn't refused merely because its metadata couldn't
  // be read in time.
  const duration = (await videoDuration(video)) ?? 0;
  // Allows one second more than the message says: with a limit of 60, a video of 60.8 seconds
  // passes and one of 61.2 doesn't.
  return duration > longest + 1 ? `视频不能超过${longest}秒` : undefined;
}

/** Gives the duration in seconds. */
async function videoDuration(file: Blob): Promise<number | undefined> {
  const url = URL.createObjectURL(file);
  const video = document.createElement("video");
  video.preload = "metadata";
  try {
    await new Promise((resolve, reject) => {
      video.addEventListener("loadedmetadata", resolve);
      video.addEventListener("error", reject);
      // Ends the wait if neither event comes. After an event this late call does nothing, since a
      // promise settles only once.
      setTimeout(reject, PATIENCE_MS);
      video.src = url;
    });
    // The duration can be `NaN` or `Infinity`, neither of which can be compared with a limit in a
    // useful way.
    return Number.isFinite(video.duration) ? video.duration : undefined;
  } catch {
    return undefined;
  } finally {
    // The browser keeps the file reachable through this URL until it is revoked, so this must also
    // happen after a failure.
    URL.revokeObjectURL(url);
  }
}
