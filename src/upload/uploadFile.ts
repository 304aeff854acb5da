import { ApiError } from "../api/ApiError";
import { session } from "../api/Session";
import { KeyedQueue } from "../kernel/KeyedQueue";
import { LocalFileError } from "./LocalFileError";
import { localFileLooksLikeVideoContainer } from "../media/videoContainer";
import { endingOf, mediaTypeOf } from "./fileTypes";
import { withoutMetadata } from "./withoutMetadata";
import { sendFile, type UploadOptions } from "./sendFile";

const queue = new KeyedQueue();

/**
 * Uploads the file without its metadata, and gives its address. An interrupted upload of a large file
 * continues when the same file is given again within a day.
 */
export async function uploadFile(file: File, options: UploadOptions = {}): Promise<string> {
  const type = mediaTypeOf(file.name);
  if (!type) throw new LocalFileError(`不支持的文件类型: ${endingOf(file.name)}`);
  if (file.size === 0) throw new LocalFileError("文件大小为 0");
  const accountId = session.currentUser?.id;
  if (!accountId) throw personGone();

  const whileSignedIn = new AbortController();
  const stop = session.onPersonChange(() => whileSignedIn.abort(personGone()));
  const ends = [whileSignedIn.signal, options.signal].filter((end) => end !== undefined);
  const signal = AbortSignal.any(ends);
  const send = async () => {
    signal.throwIfAborted();
    if (type.startsWith("video/") && !(await localFileLooksLikeVideoContainer(file)))
      throw new LocalFileError(
        "所选文件不是有效的视频容器（常为相册缩略图 JPEG）。请改用「相册选择」上传该视频，或更新应用到最新版本后重试。",
      );
    return sendFile(await withoutMetadata(file), accountId, { ...options, signal });
  };
  const upload = options.isUrgent ? send() : queue.run("", send);
  return unlessAborted(upload, signal).finally(stop);
}

const personGone = () => new ApiError("用户未登录，无法上传文件到OSS");

/** Rejects as soon as the signal aborts, even while the work still waits for its turn. */
function unlessAborted<T>(work: Promise<T>, signal: AbortSignal): Promise<T> {
  return new Promise((resolve, reject) => {
    const leave = () => reject(signal.reason);
    if (signal.aborted) leave();
    signal.addEventListener("abort", leave);
    work.then(resolve, reject).finally(() => signal.removeEventListener("abort", leave));
  });
}
