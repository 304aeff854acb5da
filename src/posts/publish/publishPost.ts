/*
 * Uploads the items of a post one after another and then sends the post itself. A newly uploaded
 * item is reported through `onUploaded` before the next one starts, and `onSending` must finish
 * before the post is first sent, so that the caller can record both for a later try. Uploading and
 * sending both go through `retryOnline`, with `onStep` telling how far the work has come.
 */
import { LocalFileError } from "../../upload/LocalFileError";
import type { NewPost } from "./createPost";
import { createPostOnce } from "./createPostOnce";
import { retryOnline } from "../../upload/retryOnline";
import { uploadFile } from "../../upload/uploadFile";
import { withRetries } from "../../upload/withRetries";
import { fileToUpload } from "../../upload/fileToUpload";
import type { PublishItem, PublishRequest } from "./PublishRequest";
import { videoCover } from "./videoCover";

export interface PublishStep {
  readonly name: "uploading" | "offline" | "publishing";
  /** From 0 to 1. */
  readonly progress: number;
}

interface Options {
  signal: AbortSignal;
  onStep: (step: PublishStep) => void;
  /** Called with all items after each one is uploaded, so that a retry needn't upload it again. */
  onUploaded: (items: readonly PublishItem[]) => Promise<void>;
  onSending: () => Promise<void>;
  /** When the post was first sent. Set if an earlier try may have published it. */
  firstTriedAt?: number | undefined;
}

/**
 * The uploads fill the range from 0.05 to 0.99: halfway through the second of two items, progress
 * is 0.05 + 0.94 × 1.5 / 2 = 0.755.
 */
const BEGUN = 0.05;
const UPLOADED = 0.99;

/** Gives the post's id. */
export async function publishPost(request: PublishRequest, options: Options): Promise<string> {
  const { signal, onStep, onUploaded, onSending, firstTriedAt } = options;
  let items = request.items;
  let progress = BEGUN;
  const tell = (name: PublishStep["name"], reached = progress) => {
    // Keeps the progress from falling back, for example when a retry starts an item again or a
    // cover is sent after its video.
    progress = Math.max(progress, reached);
    onStep({ name, progress });
  };
  const onLost = () => tell("offline");
  tell("uploading");

  for (const [index, item] of items.entries()) {
    const onProgress = (share: number) =>
      tell("uploading", BEGUN + ((UPLOADED - BEGUN) * (index + share)) / items.length);
    const uploaded = await retryOnline(() => uploadItem(item, signal, onProgress), signal, onLost);
    // `uploadItem` returns the same object if there was nothing to do, and then there is nothing
    // to record.
    if (uploaded !== item) await onUploaded((items = items.with(index, uploaded)));
    onProgress(1);
  }

  await onSending();
  const post = newPostOf({ ...request, items });
  const sending = { once: request.once, signal };
  const send = async () => {
    // Checked at each try, so that a retry doesn't send a post that was stopped in the meantime.
    signal.throwIfAborted();
    tell("publishing", UPLOADED);
    return createPostOnce(post, sending, firstTriedAt);
  };
  return retryOnline(() => withRetries(send, signal), signal, onLost);
}

export async function uploadItem(
  item: PublishItem,
  signal: AbortSignal,
  onProgress: (share: number) => void,
): Promise<PublishItem> {
  const onSendProgress = (sent: number, total: number) => onProgress(sent / total);
  const send = (file: File) => uploadFile(file, { signal, onSendProgress });
  // A cover that has no web address yet must be uploaded, even if the video itself already has
  // one.
  const needsCover = item.kind === "video" && !isAddress(item.cover);
  if (item.url && !needsCover) return item;

  const file = item.path ? await fileToUpload(item.path) : undefined;
  if (!item.url && !file) throw new LocalFileError("找不到可上传的本地文件");
  // `file` is present if `url` is missing, because the check above throws when both are.
  const url = item.url ?? (await send(file!));
  const uploaded = { ...item, url, hasFailed: undefined };
  if (!needsCover) return uploaded;

  const cover = await videoCover(file, item.cover);
  return { ...uploaded, cover: cover && (await send(cover)) };
}

const isAddress = (cover = "") => /^https?:/.test(cover);

function newPostOf(request: PublishRequest): NewPost {
  const { items, city, targetId, tagIds, once: _, ...rest } = request;
  // The first video makes this a video post, and the other items are left out. Without a video
  // `coverUrl` is missing, and `createPost` takes the first picture instead. A `targetId` replaces
  // the tags.
  const video = items.find(({ kind }) => kind === "video");
  const media = video ? [video] : items;
  return {
    ...rest,
    contentType: video ? "VIDEO" : "IMAGE_SET",
    mediaUrls: media.flatMap(({ url }) => url ?? []),
    coverUrl: video?.cover,
    adcode: city?.adcode,
    tagIds: targetId ? [targetId] : tagIds,
  };
}
