import { ApiError, errorText, NetworkError } from "../api/ApiError";
import {
  generateUniversalImage,
  generateUniversalVideo,
  type UniversalImageRequest,
  type UniversalVideoRequest,
} from "../api/shots";
import { readLocalFile } from "../platform/readLocalFile";
import { uploadFile } from "../upload/uploadFile";
import { UNEXPLAINED_FAILURE } from "./GenerationRun";
import { type Answer, noteAnswer } from "./sentRun";

/**
 * A run whose answer is its result, which may take minutes. Plain data, so that a page that was loaded
 * anew asks for the same run again.
 */
export type OneShot = {
  readonly once: string;
  /** Paths of the phone's copies. */
  readonly pictures: readonly string[];
} & (
  | { readonly kind: "image"; readonly job: Omit<UniversalImageRequest, `imageBase64${string}`> }
  | { readonly kind: "video"; readonly job: Omit<UniversalVideoRequest, "images"> }
);

export function sendOneShot(shot: OneShot): Promise<Answer> {
  const answer = ask(shot);
  noteAnswer(shot.once, answer);
  return answer;
}

async function ask(shot: OneShot): Promise<Answer> {
  const sources = await Promise.all(shot.pictures.map(asBase64));
  const answer =
    shot.kind === "image"
      ? generateUniversalImage({ ...shot.job, ...inlined(sources) }, shot.once)
      : generateUniversalVideo({ ...shot.job, images: sources.map(firstFrame) }, shot.once);
  const { urls, taskId } = await answer.catch(explain);
  return {
    works: await Promise.all(urls.map(async (url) => ({ url: await onTheWeb(url) }))),
    taskNumber: taskId,
  };
}

/**
 * Puts a general text on a failure for which the server gave none. Its type and status stay: they tell
 * whether another try may help.
 */
function explain(failure: unknown): never {
  if (failure instanceof NetworkError) throw new NetworkError(UNEXPLAINED_FAILURE);
  if (failure instanceof ApiError && failure.status && !errorText(failure.reply))
    throw new ApiError(UNEXPLAINED_FAILURE, failure.status, failure.reply);
  throw failure;
}

function inlined(sources: readonly string[]): Partial<UniversalImageRequest> {
  return sources.length > 1 ? { imageBase64List: sources } : { imageBase64: sources[0] };
}

const firstFrame = (source: string) => ({ type: "base64", source, role: "first_frame" });

async function asBase64(path: string): Promise<string> {
  const file = await readLocalFile(path);
  if (!file) throw new Error("找不到参考图片，请重新选择");
  const reader = new FileReader();
  return new Promise((resolve, reject) => {
    reader.addEventListener("load", () => resolve(String(reader.result).split(",")[1]!));
    reader.addEventListener("error", () => reject(new Error("图片处理失败，请重试")));
    reader.readAsDataURL(file);
  });
}

/** A result that came as data could neither be published nor found again. */
async function onTheWeb(url: string): Promise<string> {
  if (!url.startsWith("data:")) return url;
  const content = await (await fetch(url)).blob();
  const file = new File([content], "result.jpg", { type: content.type });
  return (await uploadFile(file, { isUrgent: true })).fileUrl;
}
