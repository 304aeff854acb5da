import { dramaArguments, playbackUrl } from "../../posts/dramaArguments";
import { fetchPostById } from "../../posts/postById";
import type { WaterfallItem } from "../../posts/WaterfallItem";
import { firstText } from "../routes/visitReader";

/** A page of the route table, and what it is given. */
export interface Target {
  readonly location: string;
  readonly args?: object;
}

/** Names that tie a page to the picture it grew from, for each kind of page. */
export interface HeroTags {
  readonly video: string;
  readonly detail: string;
  readonly circle: string;
}

type Finder = (query: URLSearchParams, heroTags: HeroTags) => Target | Promise<Target>;

/** The pages that need more than their route. */
const FINDERS: Readonly<Record<string, Finder>> = {
  "/messages/likes": highlighting("/messages/likes"),
  "/messages/comments": highlighting("/messages/comments"),
  "/messages/fans": highlighting("/messages/fans"),
  "/my/assets": highlighting("/my/assets"),
  "/user/home": personTarget,
  "/other-person-home": personTarget,
  "/circle/post": circlePostTarget,
};

/**
 * Finds the page of a post, a person or one entry of a list; nothing for other routes.
 * What isn't there throws, with a text for the person.
 */
export async function targetOf(
  path: string,
  query: URLSearchParams,
  heroTags: HeroTags,
): Promise<Target | undefined> {
  const postId = /^\/post\/(.+)$/.exec(path)?.[1];
  if (postId) return postTarget(decodeURIComponent(postId), heroTags);
  return FINDERS[path]?.(query, heroTags);
}

export function partsOf(route: string): { path: string; query: URLSearchParams } {
  const [path = "", query] = route.split("?");
  return { path, query: new URLSearchParams(query) };
}

function highlighting(location: string): Finder {
  return (query) => ({ location, args: { highlightId: firstText(query.get("id")) || null } });
}

function personTarget(query: URLSearchParams): Target {
  const keys = ["userId", "userid", "be_user_id", "beUserId"];
  const userId = firstText(...keys.flatMap((key) => query.getAll(key)));
  if (!userId) throw new Error("用户不存在");
  return { location: `/other-person-home?userId=${encodeURIComponent(userId)}` };
}

async function postTarget(postId: string, heroTags: HeroTags): Promise<Target> {
  const item = await fetchPostById(postId);
  if (item.contentType === "video") return videoTarget(item, heroTags.video);
  const location = `/post/${encodeURIComponent(postId)}`;
  return { location, args: { item, heroTag: heroTags.detail + postId } };
}

async function circlePostTarget(query: URLSearchParams, { circle }: HeroTags): Promise<Target> {
  const postId = firstText(...query.getAll("post_id"), ...query.getAll("postId"));
  if (!postId) throw new Error("缺少 post_id");

  const item = await fetchPostById(postId);
  const wanted = { "1": "image", "2": "video" }[query.get("type")?.trim() ?? ""];
  if ((wanted ?? item.contentType) !== "video") {
    const location = `/circle/post?post_id=${encodeURIComponent(postId)}&type=1`;
    return { location, args: { item, heroTag: circle + postId } };
  }
  if (!playbackUrl(item)) throw new Error("该内容不是视频");
  return videoTarget(item, circle);
}

/** The address names the post too, so that a reload finds it again. */
function videoTarget(item: WaterfallItem, heroTag: string): Target {
  return {
    location: `/drama?postId=${encodeURIComponent(item.id)}`,
    args: dramaArguments(item, heroTag + item.id),
  };
}
