import { askForTime } from "../kernel/clock";
import { isRecord, RecordReader } from "../kernel/RecordReader";
import {
  ApiError,
  errorText,
  isChinese,
  isOfDeleted,
  NetworkError,
  OfflineError,
} from "./ApiError";
import { getBaseHeaders } from "./getBaseHeaders";
import { environment } from "./environment";
import { type PlainFile, plainNameOf } from "./PlainFile";
import { session } from "./Session";

type Query = Record<string, string | number | boolean | undefined>;

interface RequestOptions {
  query?: Query;
  /** Sent as JSON. */
  body?: unknown;
  /** Sent as a form, instead of `body`. */
  files?: readonly PlainFile[];
  signal?: AbortSignal;
  timeoutMs?: number;
  /**
   * A new key for each deed that must happen only once, such as a purchase. A repeated request sends the same
   * key.
   */
  once?: string;
  /** Lets the request finish after the page has closed. The body may then hold 64 KB at most. */
  keepalive?: boolean;
  /** Sends no token, for calls such as a login. */
  anonymous?: boolean;
  /** Follows redirects. If they end at another origin, the call fails, but that server may have got the body. */
  followsRedirect?: boolean;
  /** Takes plain text for an answer. Elsewhere it counts as trouble, since a proxy may have sent it. */
  takesText?: boolean;
}

type Method = "GET" | "POST" | "PUT" | "DELETE";

const TIMEOUT_MS = 20_000;
const TROUBLE = "服务暂时不可用，请稍后重试";

/** Gives the reply's payload. Ends a login that the server refuses. */
export async function request<T>(
  method: Method,
  path: string,
  options: RequestOptions = {},
): Promise<T> {
  const reply = await requestReply(method, path, options);
  return (isRecord(reply) ? (reply.data ?? reply) : reply) as T;
}

export async function requestRecord(...call: Parameters<typeof request>): Promise<RecordReader> {
  return recordOf(await request(...call));
}

/** Reads a bare list as "items". Some servers also send `[]` for an empty record. */
export async function requestList(...call: Parameters<typeof request>): Promise<RecordReader> {
  const payload = await request(...call);
  return recordOf(Array.isArray(payload) ? { items: payload } : payload);
}

function recordOf(payload: unknown): RecordReader {
  if (!isRecord(payload)) throw new ApiError("响应格式错误");
  return new RecordReader(payload);
}

/** For deeds whose answer nobody reads: unless the server refuses them, they are done. */
export async function perform(
  method: Method,
  path: string,
  options?: RequestOptions,
): Promise<void> {
  await requestReply(method, path, { ...options, takesText: true });
}

/** Like `request`, but gives the whole reply, for answers that aren't all inside "data". */
export async function requestReply(
  method: Method,
  path: string,
  options: RequestOptions = {},
): Promise<unknown> {
  let token = options.anonymous ? undefined : await session.getLiveAccessToken();
  let answer = await send(method, path, options, token);
  const newer =
    answer.response.status === 401 && token ? await session.renewRefused(token) : undefined;
  if (newer) answer = await send(method, path, options, (token = newer));
  const { response, reply } = answer;

  if (isFromElsewhere(response)) throw new ApiError("跟随重定向失败");
  if (response.status === 401 && token) session.handleUnauthorized(token, isOfDeleted(reply));
  if (!response.ok || (isRecord(reply) && reply.success === false))
    throw new ApiError(refusalText(response, reply), response.status, reply);
  const isText = typeof reply === "string" && reply !== "";
  if (reply === undefined || (isText && !options.takesText)) throw new NetworkError(TROUBLE);
  return reply;
}

function isFromElsewhere({ redirected, url }: Response): boolean {
  return redirected && new URL(url).origin !== new URL(environment.apiRootUrl).origin;
}

function refusalText({ ok, status }: Response, reply: unknown): string {
  const reason = errorText(reply);
  // A gateway in trouble only says "Bad Gateway" or the like.
  const isExplained = isRecord(reply) || status < 500 || isChinese(reason);
  if (reason && isExplained) return reason;
  if (status >= 500) return TROUBLE;
  return ok ? "请求失败" : `请求失败: ${status}`;
}

/**
 * Encodes an id as one segment of a path. "." and ".." are encoded twice, since browsers treat even their
 * encoded forms as steps in the path.
 */
export const segment = (id: string | number): string =>
  /^\.{1,2}$/.test(String(id)) ? String(id).replaceAll(".", "%252E") : encodeURIComponent(id);

function getAuthHeaders(token: string | undefined): Record<string, string> {
  return {
    ...getBaseHeaders(),
    ...(token && { Authorization: `Bearer ${token}` }),
    apikey: environment.authPublicKey,
  };
}

async function send(
  method: Method,
  path: string,
  options: RequestOptions,
  token: string | undefined,
): Promise<{ response: Response; reply: unknown }> {
  const { query, body, files, signal, once, keepalive, anonymous } = options;
  const { timeoutMs = TIMEOUT_MS } = options;
  const url = apiAddress(path, query);
  const timeout = AbortSignal.timeout(timeoutMs);
  const form = files && formOf(files);
  const headers = new Headers(anonymous ? getBaseHeaders() : getAuthHeaders(token));
  // The browser sets this header itself, with the boundary between the files.
  if (form) headers.delete("Content-Type");
  if (once) headers.set("Idempotency-Key", once);
  const learnTime = askForTime();
  const isOffline = globalThis.navigator?.onLine === false;
  try {
    const response = await fetch(url, {
      method,
      headers,
      keepalive,
      body: form ?? JSON.stringify(body),
      signal: signal ? AbortSignal.any([signal, timeout]) : timeout,
      // A body may hold a password, so redirects are refused unless the call allows them.
      redirect: options.followsRedirect ? "follow" : "error",
    });
    learnTime(Date.parse(response.headers.get("Date") ?? ""));
    return { response, reply: readReply(await response.text()) };
  } catch (failure) {
    if (signal?.aborted) throw failure;
    if (timeout.aborted) throw new NetworkError("请求超时，请稍后重试");
    throw new (isOffline ? OfflineError : NetworkError)("无法连接服务器，请检查网络");
  }
}

function formOf(files: readonly PlainFile[]): FormData {
  const form = new FormData();
  for (const file of files) form.append("files", file, plainNameOf(file));
  return form;
}

/** The full address of a call. Throws if the connection isn't encrypted, except to this machine. */
export function apiAddress(path: string, query: Query = {}): string {
  const url = new URL(path, environment.apiRootUrl);
  if (url.protocol !== "https:" && !isLoopback(url.hostname)) throw new ApiError("连接不安全");
  for (const [key, value] of Object.entries(query))
    if (value !== undefined) url.searchParams.set(key, String(value));
  return url.href;
}

function isLoopback(host: string): boolean {
  return host === "localhost" || host === "[::1]" || /^127(\.\d+){3}$/.test(host);
}

/** Gives undefined for a page, such as a gateway's. Other text that isn't JSON stays text. */
function readReply(text: string): unknown {
  try {
    return text && JSON.parse(text);
  } catch {
    return text.trimStart().startsWith("<") ? undefined : text;
  }
}
