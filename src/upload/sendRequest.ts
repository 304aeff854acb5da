/**
 * Sends one HTTP request and settles a promise with its outcome. An answer with any status
 * resolves, even 404 or 500, so callers judge it themselves. A lost connection, an abort or a
 * minute without upload progress rejects. Once the promise settles, the timer and the listener on
 * the caller's signal are removed.
 */
export interface Sending {
  readonly method: string;
  readonly url: string;
  readonly headers: Readonly<Record<string, string>>;
  readonly body?: Blob | undefined;
  readonly signal: AbortSignal;
  readonly onProgress?: ((sent: number) => void) | undefined;
}

export interface Answer {
  readonly status: number;
  readonly text: string;
  header(name: string): string | null;
}

/** How long a request may go on without sending more bytes. */
const PATIENCE_MS = 60_000;

/** Sends through `XMLHttpRequest`, since `fetch` doesn't tell how far an upload is. */
export function sendRequest({
  method,
  url,
  headers,
  body,
  signal,
  onProgress,
}: Sending): Promise<Answer> {
  const request = new XMLHttpRequest();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const abort = () => request.abort();

  const answer = new Promise<Answer>((resolve, reject) => {
    const fail = (text: string, name: string) => reject(new DOMException(text, name));
    const giveUp = () => {
      // Rejecting comes first, because abort() fires the "abort" listener, which would reject with
      // a signal.reason that isn't set here. A promise keeps its first rejection.
      fail("请求超时，请稍后重试", "TimeoutError");
      request.abort();
    };
    const startWaiting = () => {
      clearTimeout(timer);
      timer = setTimeout(giveUp, PATIENCE_MS);
    };

    // A throw in here rejects the promise, so nothing is sent.
    signal.throwIfAborted();
    signal.addEventListener("abort", abort);
    request.addEventListener("load", () => resolve(answerOf(request)));
    request.addEventListener("error", () => fail("无法连接服务器，请检查网络", "NetworkError"));
    request.addEventListener("abort", () => reject(signal.reason));
    request.upload.addEventListener("progress", ({ loaded }) => {
      startWaiting();
      onProgress?.(loaded);
    });
    request.open(method, url);
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    request.send(body ?? null);
    // Nothing restarts the timer after the last upload progress, so the whole answer must arrive
    // within that minute.
    startWaiting();
  });
  return answer.finally(() => {
    clearTimeout(timer);
    signal.removeEventListener("abort", abort);
  });
}

function answerOf(request: XMLHttpRequest): Answer {
  return {
    status: request.status,
    text: request.responseText,
    header: (name) => request.getResponseHeader(name),
  };
}
