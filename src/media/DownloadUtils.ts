import { ApiError, NetworkError } from "../api/ApiError";
import { saveToDevice } from "../platform/saveToDevice";

export interface DownloadOptions {
  /** Receives 0 to 1, and nothing at all when the server doesn't tell the length. */
  onProgress?: (ratio: number) => void;
  signal?: AbortSignal;
}

export const DownloadUtils = {
  /** Gives false if the person turned the file down at the last moment. A failed download throws. */
  async downloadFile(fileName: string, url: string, options?: DownloadOptions): Promise<boolean> {
    const content = await DownloadUtils.fetchFile(url, options);
    return saveToDevice(content, fileName.split("/").at(-1)!);
  },

  /** Fetches a file without telling its server who asks. */
  async fetchFile(url: string, { onProgress, signal }: DownloadOptions = {}): Promise<Blob> {
    const response = await fetch(url, { signal, credentials: "omit" }).catch((error: unknown) => {
      throw signal?.aborted ? error : new NetworkError("网络错误: 无法连接服务器，请检查网络");
    });
    if (!response.ok) throw new ApiError(`下载失败: ${response.status}`, response.status);

    const { body, headers } = response;
    const total = Number(headers.get("content-length"));
    if (!body || !onProgress || !total) return response.blob();
    return new Response(body.pipeThrough(countBytes(total, onProgress)), { headers }).blob();
  },
};

function countBytes(total: number, onProgress: (ratio: number) => void) {
  let received = 0;
  return new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
    transform(chunk, controller) {
      received += chunk.length;
      // A compressed file is longer than it was announced.
      onProgress(Math.min(received / total, 1));
      controller.enqueue(chunk);
    },
  });
}
