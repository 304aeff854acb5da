/*
 * Turns a path inside the app and its query into the page that should open. A post's path is
 * recognised by a pattern and a few fixed paths by a table of finders. The post finders wait for
 * `getPostById`, so their page is given the whole post and not just its id. The others only
 * reshape the query.
 */
import type { Target } from "../../kernel/Destination";
import { circlePostPage, dramaPage, postPage } from "../../posts/openPost";
import { isVideo, playbackUrl } from "../../posts/Post";
import { getPostById } from "../../posts/postById";
import { firstText } from "../routes/visitReader";

type Finder = (query: URLSearchParams) => Target | Promise<Target>;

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
export async function targetOf(path: string, query: URLSearchParams): Promise<Target | undefined> {
  // `/post/a%2Fb` gives the id `a/b`: the pattern takes the rest of the path, and decoding follows
  // the match. A bare `/post/` doesn't match and goes on to the table.
  const postId = /^\/post\/(.+)$/.exec(path)?.[1];
  if (postId) return postTarget(decodeURIComponent(postId));
  return FINDERS[path]?.(query);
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
  // The order of `keys` decides, not the order in the address, and blank values are passed over.
  const userId = firstText(...keys.flatMap((key) => query.getAll(key)));
  if (!userId) throw new Error("用户不存在");
  return { location: `/other-person-home?userId=${encodeURIComponent(userId)}` };
}

async function postTarget(postId: string): Promise<Target> {
  const post = await getPostById(postId);
  return isVideo(post) ? dramaPage.to({ post }) : postPage.to({ post });
}

async function circlePostTarget(query: URLSearchParams): Promise<Target> {
  const postId = firstText(...query.getAll("post_id"), ...query.getAll("postId"));
  if (!postId) throw new Error("缺少 post_id");

  const post = await getPostById(postId);
  // `1` gives false and `2` gives true, while a missing type gives undefined and leaves the choice
  // to `isVideo`. The `??` below matters: `||` would lose the false of `1`.
  const isWantedAsVideo = { "1": false, "2": true }[query.get("type")?.trim() ?? ""];
  if (!(isWantedAsVideo ?? isVideo(post))) return circlePostPage.to({ post });
  if (!playbackUrl(post)) throw new Error("该内容不是视频");
  return dramaPage.to({ post });
}
