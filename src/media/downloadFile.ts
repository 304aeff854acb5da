import { ApiError, NetworkError } from "../api/ApiError";
import { saveToDevice } from "./saveToDevice";

/** A server that says nothing for so long has gone, and nobody should wait for it. */
const SILENCE_MS = 30_000;

export interface DownloadOptions {
  /** Receives 0 to 1, and nothing at all when the server doesn't tell the length. */
  onProgress?: (ratio: number) => void;
  signal?: AbortSignal;
}

/** Tells whether the file is on the phone; if not, the person knows why. A failed download throws. */
export async function downloadFile(
  fileName: string,
  url: string,
  options?: DownloadOptions,
): Promise<boolean> {
  const content = await fetchFile(url, options);
  return saveToDevice(content, fileName.split("/").at(-1)!);
}

/** Fetches a file without telling its server who asks. */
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
        // A compressed file is longer than it was announced.
        if (total) onProgress?.(Math.min(received / total, 1));
      }),
    );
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
