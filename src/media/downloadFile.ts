/*
 * Downloads a file into a `Blob`, reports the progress, and can save the result on the device. A
 * timer starts before the request and anew with each chunk that `countBytes` sees; when it runs
 * out, it aborts the download. An `ApiError` and the caller's own abort are passed on as they are,
 * while other failures become a `NetworkError`.
 */
import { ApiError, NetworkError } from "../api/ApiError";
import { saveToDevice } from "./saveToDevice";

/**
 * Limits the wait for the next bytes, not the whole download, so a slow but steady one can finish.
 */
const SILENCE_MS = 30_000;

interface DownloadOptions {
  /** Never called if the server doesn't tell the file's length. */
  onProgress?: (ratio: number) => void;
  signal?: AbortSignal;
}

export async function downloadFile(fileName: string, url: string): Promise<boolean> {
  const content = await fetchFile(url);
  // Keeps what follows the last slash: "clips/1.mp4" is saved as "1.mp4".
  return saveToDevice(content, fileName.split("/").at(-1)!);
}

export async function fetchFile(
  url: string,
  { onProgress, signal }: DownloadOptions = {},
): Promise<Blob> {
  const silence = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const hear = () => {
    clearTimeout(timer);
    timer = setTimeout(() => silence.abort(), SILENCE_MS);
  };
  const ends = signal ? [signal, silence.signal] : [silence.signal];
  try {
    hear();
    const response = await fetch(url, { signal: AbortSignal.any(ends), credentials: "omit" });
    if (!response.ok) throw new ApiError(`下载失败: ${response.status}`, response.status);

    const { body, headers } = response;
    const total = Number(headers.get("content-length"));
    const counted = body?.pipeThrough(
      countBytes((received) => {
        hear();
        // Once unpacked, a compressed reply can have more bytes than its "content-length" says.
        if (total) onProgress?.(Math.min(received / total, 1));
      }),
    );
    // Without `await`, `finally` would stop the timer while the body is still arriving, and a
    // failure of the body would bypass `catch`. The headers give the `Blob` its type.
    return await new Response(counted, { headers }).blob();
  } catch (failure) {
    if (signal?.aborted || failure instanceof ApiError) throw failure;
    throw new NetworkError("无法连接服务器，请检查网络");
  } finally {
    clearTimeout(timer);
  }
}

function countBytes(onReceived: (received: number) => void) {
  let received = 0;
  return new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
    transform(chunk, controller) {
      received += chunk.length;
      onReceived(received);
      controller.enqueue(chunk);
    },
  });
}
