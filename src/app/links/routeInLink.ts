/*
 * Reduces the many forms of a link to one route within the app, such as "/post/42", or to
 * undefined. The raw text is checked before it is parsed, then the host must be one of the app's
 * own, and only then do path, query and hash decide the route. Activity pages, and mobile pages
 * that are not recognized, are wrapped in "/activity-webview".
 */
import { environment } from "../../api/environment";
import { firstText } from "../routes/visitReader";

const OWN_SCHEME = /^(nimbo|zelk):\/*/i;
/**
 * The URL parser would resolve such segments silently and make "/setting" of "/post/../setting",
 * so the raw path is searched for them.
 */
const DOT_SEGMENT = /(^|[/\\])(\.|%2e){1,2}([/\\]|$)/i;
/** Matches "#/post/video/42?user_code=K7" and "#/user/8". */
const SHARED_PAGE = /^#\/(post|user)\/(?:(?:video|image)\/)?([^/?]+)\??(.*)$/;
/** The misspelling is that of the mobile web pages. */
const POLICY = "#/privarycontent";

const encode = encodeURIComponent;

/** "…/nimboMobile/#/user/8" gives "/user/home?be_user_id=8". */
export function routeInLink(link: string): string | undefined {
  const [own = ""] = link.trim().replace(OWN_SCHEME, "/").split(/\s/);
  if (!isSound(own) || !URL.canParse(own, environment.h5BaseUrl)) return undefined;
  const url = new URL(own, environment.h5BaseUrl);
  return isInternal(url) ? routeOf(url) : undefined;
}

export function isInternal({ protocol, host }: URL): boolean {
  const hosts = environment.ownOrigins.map((origin) => new URL(origin).host);
  // The host includes the port, so an own name on another port is foreign. The protocol may be
  // http or https, whichever the origin has.
  return /^https?:$/.test(protocol) && hosts.includes(host);
}

/** Such as "wx12ab34://oauth?code=1". */
export function isWeChatTransitLink(link: string): boolean {
  return /^wx([0-9a-z]+:\/\/|.*(platformid=wechat|_wechat_sdk_erased_pasteboard_data=))/i.test(
    link,
  );
}

function isSound(link: string): boolean {
  // Dots are looked for in the path alone, since the parser leaves those in a query as they are.
  const [path = ""] = link.split(/[?#]/);
  return path !== "" && !DOT_SEGMENT.test(path) && isDecodable(link);
}

function isDecodable(text: string): boolean {
  try {
    return Boolean(decodeURIComponent(text));
  } catch {
    return false;
  }
}

function routeOf(url: URL): string {
  const { pathname, searchParams: query, search, hash } = url;
  const segments = pathname.split("/").filter(Boolean);
  // Decoding cannot fail here, because isSound has already tried it on the whole link.
  const [first, second, third] = segments.map((segment) => decodeURIComponent(segment).trim());
  const place = `${first}/${second}`.toLowerCase();

  if (!first) return "/home";
  if (first === "post" && second) return `/post/${encode(second)}${search}`;
  if (place === "user/home") {
    // The id in the path, as in "/user/home/8", counts only if the query names nobody.
    const userId = firstText(...query.getAll("be_user_id"), ...query.getAll("beUserId"), third);
    return userId ? personRoute(encode(userId), query) : "/user/home";
  }
  if (place === "circle/post") return `/circle/post${search}`;
  if (first.toLowerCase() === "nimbomobile") return sharedPage(hash) ?? webPage(url);
  if (first.toLowerCase() === "activity" || place === "h5/activity") return webPage(url);
  if (first === "activity-webview" && hash) {
    // Only the web page inside can have a part such as "#rules".
    query.set("url", firstText(query.get("url")) + hash);
    return `${pathname}?${query}`;
  }
  // The hash is dropped: "/my/assets?id=3#top" gives "/my/assets?id=3".
  return pathname + search;
}

function sharedPage(hash: string): string | undefined {
  if (hash === POLICY) return "/privacy_policy";
  const [, kind, id, query = ""] = SHARED_PAGE.exec(hash) ?? [];
  if (!id) return undefined;
  // The id is still encoded as it stood in the hash, which is the form that personRoute takes.
  if (kind === "user") return personRoute(id, new URLSearchParams(query));
  return `/post/${id}${query && `?${query}`}`;
}

const personRoute = (encodedId: string, query: URLSearchParams) =>
  `/user/home?be_user_id=${encodedId}${invitedBy(query)}`;

function webPage(url: URL): string {
  return `/activity-webview?url=${encode(url.href)}${invitedBy(url.searchParams)}`;
}

function invitedBy(query: URLSearchParams): string {
  const code = inviteCodeIn(query);
  return code && `&user_code=${encode(code)}`;
}

export function inviteCodeIn(query: URLSearchParams): string {
  return firstText(...query.getAll("user_code"), ...query.getAll("userCode"));
}
