/**
 * Converts a video in a worker and hands out the result as a stream while it is still being made.
 * The worker gets the address and answers with messages: the head resolves the promise, parts go
 * into the stream, and `isDone` closes it. A failure or an abort ends the worker and breaks off
 * the stream. Addresses whose failure is final are remembered, so that asking again is refused
 * without a new worker.
 */
export type TranscoderNews =
  | { head: { type: string; seconds: number } }
  | { part: Uint8Array<ArrayBuffer> }
  | { isDone: true }
  | { failure: string; isFinal: boolean };

export interface Transcoding {
  /** The MIME type with its codecs, as `MediaSource` needs it. */
  readonly type: string;
  readonly seconds: number;
  readonly parts: ReadableStream<Uint8Array<ArrayBuffer>>;
}

const unfit = new Set<string>();

/** Resolves when the conversion begins. If it fails later, `parts` breaks off. */
export function transcode(url: string, signal: AbortSignal): Promise<Transcoding> {
  return new Promise((resolve, reject) => {
    signal.throwIfAborted();
    if (unfit.has(url)) throw new Error("This video can't be converted");

    const worker = new Worker(new URL("./transcode.worker.ts", import.meta.url), {
      type: "module",
    });
    let output!: ReadableStreamDefaultController<Uint8Array<ArrayBuffer>>;
    // `start` runs while the stream is being constructed, so `output` is set before `fail` or a
    // listener can use it.
    const parts = new ReadableStream<Uint8Array<ArrayBuffer>>({
      start: (controller) => void (output = controller),
    });
    function fail(reason: unknown) {
      worker.terminate();
      output.error(reason);
      // Has no effect once the head has resolved the promise; from then on, the stream alone
      // reports the failure.
      reject(reason);
    }

    signal.addEventListener("abort", () => fail(signal.reason), { once: true });
    worker.addEventListener("error", ({ message }) => fail(new Error(message)));
    worker.addEventListener("message", ({ data }: MessageEvent<TranscoderNews>) => {
      if ("head" in data) return resolve({ ...data.head, parts });
      if ("part" in data) return output.enqueue(data.part);
      if ("failure" in data) {
        if (data.isFinal) unfit.add(url);
        return fail(new Error(data.failure));
      }
      worker.terminate();
      output.close();
    });
    worker.postMessage(url);
  });
}
