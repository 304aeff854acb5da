import type { Visit } from "../../kernel/RouteTable";
import { argumentsOf, firstPresent, firstText, textOf } from "./visitReader";

export interface ActivityVisit {
  /** Empty when there is none that may be shown. */
  link: string;
  title: string;
  shareThumbUrl?: string;
  inviteCode: string;
}

/** What an opening of a campaign page says, in its arguments or in its address. */
export function readActivityVisit(visit: Visit): ActivityVisit {
  const given = argumentsOf(visit);
  const { parameters } = visit;
  const link = decodeLink(firstText(given.url, parameters.url));
  const thumb =
    firstPresent(given, "shareThumbUrl", "thumbUrl") ??
    firstPresent(parameters, "shareThumbUrl", "thumbUrl");

  return {
    link: isWebLink(link) && !isOwnOrigin(link) ? link : "",
    title: textOf(given.title ?? parameters.title) || "活动",
    shareThumbUrl: textOf(thumb) || undefined,
    inviteCode: firstText(
      given.user_code,
      given.userCode,
      parameters.user_code,
      parameters.userCode,
      ...codesIn(link),
    ),
  };
}

/** Links come plain or percent-encoded once. Decoding a plain one would spill its own query. */
function decodeLink(link: string): string {
  if (isWebLink(link)) return link;
  try {
    return decodeURIComponent(link);
  } catch {
    return link;
  }
}

/** Other schemes could run code with the app's rights. */
function isWebLink(link: string): boolean {
  return URL.canParse(link) && /^https?:$/.test(new URL(link).protocol);
}

/** In a frame, a page from where the app is served could reach into the app. */
function isOwnOrigin(link: string): boolean {
  return new URL(link).origin === globalThis.location?.origin;
}

function codesIn(link: string): string[] {
  if (!URL.canParse(link)) return [];
  const query = new URL(link).searchParams;
  return [...query.getAll("user_code"), ...query.getAll("userCode")];
}
