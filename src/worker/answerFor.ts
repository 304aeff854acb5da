/*
 * Chooses by address, method and kind of request which function answers it. Undefined means that
 * the worker doesn't respond and the browser handles the request itself.
 */
import { answerAsset, answerPage } from "./appShell";
import { answerImage } from "./answerImage";
import type { FetchEvent } from "./scope";

type Asked = Pick<Request, "url" | "method" | "mode" | "destination" | "headers">;
type Answer = (event: FetchEvent) => Promise<Response>;

/**
 * Matches `/api` and `/api/v1/user` but not `/apis`, as a slash or the end must follow.
 */
const SERVER_PATHS = /^\/(api|auth|dev)(\/|$)/;

/** The first match counts. */
const ANSWERS: readonly [(request: Asked, ownPath: string | undefined) => boolean, Answer][] = [
  [(_, ownPath) => ownPath?.startsWith("/assets/") === true, answerAsset],
  [({ mode }) => mode === "navigate", answerPage],
  [({ destination }) => destination === "image", answerImage],
];

export function answerFor(request: Asked): Answer | undefined {
  // Videos are requested in ranges, which a cache can't answer.
  if (request.method !== "GET" || request.headers.has("range")) return undefined;

  const { protocol, origin, pathname } = new URL(request.url);
  const ownPath = origin === location.origin ? pathname : undefined;
  // A `blob:` address has the origin of the page that made it, so only its protocol tells it
  // apart.
  if (!protocol.startsWith("http") || (ownPath && SERVER_PATHS.test(ownPath))) return undefined;
  return ANSWERS.find(([fits]) => fits(request, ownPath))?.[1];
}
