/** What a caller may be told: everything else that goes wrong is answered with a general text. */
export class Refusal extends Error {
  readonly status: number;
  /** A word for programs, where the status alone doesn't tell. */
  readonly code: string | undefined;
  /** More for programs, such as what is missing. */
  readonly details: Readonly<Record<string, unknown>>;

  constructor(status: number, text: string, code?: string, details = {}) {
    super(text);
    this.status = status;
    this.code = code;
    this.details = details;
  }
}

const FLAWED = "提交的内容有误，请检查后重试";

/** For what an app should not have sent: the person reads a text, and its developer finds the problem. */
export function flawed(problem: string, text = FLAWED): Refusal {
  return new Refusal(400, text, "flawed_request", { problem });
}

const TEXTS: Record<number, string> = {
  413: "内容过大，请精简后重试",
};

/** Browsers often leave before an answer is through: that is no trouble of ours. */
const hasLeft = (error: unknown) =>
  error instanceof Error && "code" in error && error.code === "ERR_STREAM_PREMATURE_CLOSE";

/** Names any error in the caller's terms, so that no inner text or stack gets out. */
export function refusalFrom(error: unknown): Refusal {
  if (error instanceof Refusal) return error;
  const status = statusOf(error);
  if (status >= 400 && status < 500) return new Refusal(status, TEXTS[status] ?? FLAWED);
  if (!hasLeft(error)) console.error(error);
  return new Refusal(500, "服务器开小差了，请稍后再试");
}

function statusOf(error: unknown): number {
  const status = error instanceof Error && "statusCode" in error ? error.statusCode : undefined;
  return typeof status === "number" ? status : 500;
}
