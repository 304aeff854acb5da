import { ApiError, errorText, NetworkError } from "../api/ApiError";
import type { PlainFile } from "../api/PlainFile";
import {
  generateUniversalImage,
  generateUniversalVideo,
  type UniversalImageRequest,
  type UniversalVideoRequest,
} from "../api/shots";
import { readLocalFile } from "../platform/readLocalFile";
import { uploadFile } from "../upload/uploadFile";
import { withoutMetadata } from "../upload/withoutMetadata";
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
  | { readonly kind: "image"; readonly job: Omit<UniversalImageRequest, "pictures"> }
  | { readonly kind: "video"; readonly job: Omit<UniversalVideoRequest, "pictures"> }
);

export function sendOneShot(shot: OneShot): Promise<Answer> {
  const answer = ask(shot);
  noteAnswer(shot.once, answer);
  return answer;
}

async function ask(shot: OneShot): Promise<Answer> {
  const pictures = await Promise.all(shot.pictures.map(readPicture));
  const answer =
    shot.kind === "image"
      ? generateUniversalImage({ ...shot.job, pictures }, shot.once)
      : generateUniversalVideo({ ...shot.job, pictures }, shot.once);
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

async function readPicture(path: string): Promise<PlainFile> {
  const file = await readLocalFile(path);
  if (!file) throw new Error("找不到参考图片，请重新选择");
  return withoutMetadata(file);
}

/** A result that came as data could neither be published nor found again. */
async function onTheWeb(url: string): Promise<string> {
  if (!url.startsWith("data:")) return url;
  const content = await (await fetch(url)).blob();
  const file = new File([content], "result.jpg", { type: content.type });
  return (await uploadFile(file, { isUrgent: true })).fileUrl;
}
