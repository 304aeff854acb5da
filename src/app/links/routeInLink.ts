import { environment } from "../../api/environment";
import { firstText } from "../routes/visitReader";

/** The app's own URL schemes. */
const OWN_SCHEME = /^(nimbo|zelk):\/*/i;
/** Matches "." and ".." in a path. Our own links never have them. */
const DOT_SEGMENT = /(^|[/\\])(\.|%2e){1,2}([/\\]|$)/i;
/** The address of a shared post or user on the mobile web pages. */
const SHARED_PAGE = /^#\/(post|user)\/(?:(?:video|image)\/)?([^/?]+)\??(.*)$/;
/** The address of the privacy policy on the mobile web pages, which misspell it. */
const POLICY = "#/privarycontent";

const encode = encodeURIComponent;

/**
 * Gives the route that a link stands for, or "/home" if it names no page. Undefined if it isn't a link of
 * this app.
 */
export function routeInLink(link: string): string | undefined {
  // Cuts off any words that follow the link.
  const [own = ""] = link.trim().replace(OWN_SCHEME, "/").split(/\s/);
  if (!isSound(own) || !URL.canParse(own, environment.h5BaseUrl)) return undefined;
  const url = new URL(own, environment.h5BaseUrl);
  return isInternal(url) ? routeOf(url) : undefined;
}

export function isInternal({ protocol, host }: URL): boolean {
  const hosts = environment.ownOrigins.map((origin) => new URL(origin).host);
  return /^https?:$/.test(protocol) && hosts.includes(host);
}

/** Whether a link only serves WeChat's own communication, and opens no page. */
export function isWeChatTransitLink(link: string): boolean {
  return /^wx([0-9a-z]+:\/\/|.*(platformid=wechat|_wechat_sdk_erased_pasteboard_data=))/i.test(
    link,
  );
}

function isSound(link: string): boolean {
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
  const [first, second, third] = segments.map((segment) => decodeURIComponent(segment).trim());
  const place = `${first}/${second}`.toLowerCase();

  if (!first) return "/home";
  if (first === "post" && second) return `/post/${encode(second)}${search}`;
  if (place === "user/home") {
    const userId = firstText(...query.getAll("be_user_id"), ...query.getAll("beUserId"), third);
    return userId ? personRoute(encode(userId), query) : "/user/home";
  }
  if (place === "circle/post") return `/circle/post${search}`;
  if (first.toLowerCase() === "nimbomobile") return sharedPage(hash) ?? webPage(url);
  if (first.toLowerCase() === "activity" || place === "h5/activity") return webPage(url);
  return pathname + search;
}

function sharedPage(hash: string): string | undefined {
  if (hash === POLICY) return "/privacy_policy";
  const [, kind, id, query = ""] = SHARED_PAGE.exec(hash) ?? [];
  if (!id) return undefined;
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
