/*
 * Sends a run whose request may already return the finished pictures or video. sendOneShot starts
 * the work and notes its pending answer under the run's `once`. Meanwhile, ask reads the pictures,
 * sends the request and puts results that came as data on the web.
 */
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
 * A run whose results may come with the answer to its request. It is plain data, so that the page can send it
 * again after a reload.
 */
export type OneShot = {
  /**
   * Goes with the request and is the key for noteAnswer. As part of the stored data, it stays the
   * same when the shot is sent again.
   */
  readonly once: string;
  /** The paths of the pictures' copies on the phone. */
  readonly pictures: readonly string[];
} & (
  | { readonly kind: "image"; readonly job: Omit<UniversalImageRequest, "pictures"> }
  | { readonly kind: "video"; readonly job: Omit<UniversalVideoRequest, "pictures"> }
);

export function sendOneShot(shot: OneShot): Promise<Answer> {
  const answer = ask(shot);
  // Notes the promise before it settles, so the answer can be found while the request is still
  // running.
  noteAnswer(shot.once, answer);
  return answer;
}

async function ask(shot: OneShot): Promise<Answer> {
  // One unreadable picture rejects the whole run before a request is sent.
  const pictures = await Promise.all(shot.pictures.map(readPicture));
  const answer =
    shot.kind === "image"
      ? generateUniversalImage({ ...shot.job, pictures }, shot.once)
      : generateUniversalVideo({ ...shot.job, pictures }, shot.once);
  // Only failures of the request pass through explain. Errors from reading a picture or uploading
  // a result keep their own message.
  const { urls, taskId } = await answer.catch(explain);
  return {
    works: await Promise.all(urls.map(async (url) => ({ url: await onTheWeb(url) }))),
    taskNumber: taskId,
  };
}

/**
 * Replaces the message where the server gave no words for the person: after a network error, or
 * for a status whose reply has no text. Status and reply are kept for callers that check them.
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

/**
 * Uploads a result that came as a `data:` address and returns its new address. Other addresses are
 * returned unchanged.
 */
async function onTheWeb(url: string): Promise<string> {
  if (!url.startsWith("data:")) return url;
  const content = await (await fetch(url)).blob();
  const file = new File([content], "result.jpg", { type: content.type });
  return uploadFile(file, { isUrgent: true });
}
