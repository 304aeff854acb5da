/** An error whose text the caller may see. */
export class Refusal extends Error {
  readonly status: number;
  readonly code: string | undefined;
  /** More fields for the answer, such as the price and the balance when there aren't enough points. */
  readonly details: Readonly<Record<string, unknown>>;

  constructor(status: number, text: string, code?: string, details = {}) {
    super(text);
    this.status = status;
    this.code = code;
    this.details = details;
  }
}

const FLAWED = "提交的内容有误，请检查后重试";

/** The person reads `text`, and the app's developer reads `problem`. */
export function flawed(problem: string, text = FLAWED): Refusal {
  return new Refusal(400, text, "flawed_request", { problem });
}

export const noRoom = () => new Refusal(507, "存储空间不足", "no_room");

/** SQLite has a second code for this, since it keeps a part of its log in shared memory. */
const FULL = new Set(["SQLITE_FULL", "SQLITE_IOERR_SHMSIZE", "ENOSPC", "EDQUOT"]);

export const isFull = (error: unknown): boolean =>
  error instanceof Error && "code" in error && FULL.has(String(error.code));

const TEXTS: Record<number, string> = {
  413: "内容过大，请精简后重试",
};

/** Browsers may close the connection before an answer is through. That is no error of the server. */
const hasLeft = (error: unknown) =>
  error instanceof Error && "code" in error && error.code === "ERR_STREAM_PREMATURE_CLOSE";

interface Call {
  readonly method: string;
  readonly url: string;
}

/** No internal message or stack may reach the caller. */
export function refusalFrom(error: unknown, { method, url }: Call): Refusal {
  if (error instanceof Refusal) return error;
  if (isFull(error)) return noRoom();
  const status = statusOf(error);
  if (status >= 400 && status < 500) return new Refusal(status, TEXTS[status] ?? FLAWED);
  // The query may hold a secret.
  if (!hasLeft(error)) console.error(method, url.split("?")[0], error);
  return new Refusal(500, "服务器开小差了，请稍后再试");
}

function statusOf(error: unknown): number {
  const status = error instanceof Error && "statusCode" in error ? error.statusCode : undefined;
  return typeof status === "number" ? status : 500;
}
