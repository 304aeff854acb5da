/*
 * Turns a route of the app into the page to open and what that page is given. The path picks a
 * finder from the table for the link's source, and the finder may first fetch the post or the task
 * that the query names. An unknown path gives undefined, while some finders throw when an id is
 * missing, so callers must expect both.
 */
import { HOME_TAB, homePage } from "../../services/homePage";
import { getAimodelStatus } from "../../api/generation";
import { segment } from "../../api/request";
import { type MyVisit, myPage } from "../../features/profile/my/myPage";
import { findMedia } from "../../generation/findMedia";
import { keepsContentOf } from "../../generation/FormMemory";
import { formPages } from "../../generation/formPages";
import type { WorkKind } from "../../generation/GenerationModel";
import { bestEffort } from "../../kernel/bestEffort";
import type { Target } from "../../kernel/Destination";
import { type CommentsVisit, type PostVisit, videoFeedPage, postPage } from "../../posts/openPost";
import { isVideo, playbackUrl } from "../../posts/Post";
import { getPostById } from "../../posts/calls/postById";
import { assetsPage } from "../../posts/publish/pickAssets";
import { inviteCode } from "../../saved/inviteCode";
import { firstText } from "../routes/visitReader";
import { MY_TAB } from "../shell/destinations";
import { activityTarget } from "./activityTarget";
import { inviteCodeIn } from "./routeInLink";

/**
 * Links from outside have the narrower table: the plain pages, such as "/setting", are left out.
 */
export type LinkSource = "app" | "outside";

/**
 * The names are tried in this order, and the first one with text wins.
 */
const COMMENT_KEYS = ["comment_id", "commentId", "reply_comment_id"];
const THREAD_KEYS = ["parent_comment_id", "root_comment_id"];

type Finder = (query: URLSearchParams, route: string) => Target | undefined | Promise<Target>;

const SENT_IN = 0;
const REFUSED = 2;

/** Pages that any link may open. */
const FOR_ALL: Readonly<Record<string, Finder>> = {
  "/post/": (query, route) =>
    postTarget(decodeURIComponent(pathOf(route).slice("/post/".length)), query),
  "/drama": (query) => postTarget(firstText(query.get("postId")), query),
  "/circle/post": circlePostTarget,
  "/user/home": personTarget,
  "/other-person-home": personTarget,
  "/messages/likes": highlighting("/messages/likes"),
  "/messages/comments": highlighting("/messages/comments"),
  "/messages/fans": highlighting("/messages/fans"),
  "/my/assets": (query) => assetsPage.to({ highlightId: idIn(query) || null }),
  "/my/profile": asItIs,
  "/activity-webview": activityTarget,
  "/support": asItIs,
  "/create/image-gen": formFor("image"),
  "/create/video-gen": formFor("video"),
  "/ai-photo": asItIs,
  "/text-to-video": asItIs,
  "/scene-painting": asItIs,
};

/** Further pages that links inside the app may open. */
const PLAIN = [
  "/about",
  "/my",
  "/create",
  "/template-center",
  "/login",
  "/register",
  "/profile",
  "/setting",
  "/market",
  "/search",
  "/notifications",
  "/cart",
  "/check-in",
  "/lottery",
  "/face/market",
  "/privacy_policy",
  "/user_agreement",
  "/video/",
  "/image/",
];

/**
 * The same path can lead to different places. "/my/publish" opens a tab of the home page from
 * within the app but a page of its own from outside, and "/create" from outside goes on to the
 * drama form.
 */
const FINDERS: Readonly<Record<LinkSource, Readonly<Record<string, Finder>>>> = {
  outside: {
    ...FOR_ALL,
    "/create": () => ({ location: "/create/drama" }),
    "/my/publish": (query) => myPage.to(workIn(SENT_IN, query)),
    "/my/review-fail": (query) => myPage.to(workIn(REFUSED, query)),
  },
  app: {
    ...FOR_ALL,
    ...Object.fromEntries(PLAIN.map((route) => [route, asItIs])),
    "/home": () => homePage.to({ selectedIndex: HOME_TAB }),
    "/my/publish": (query) => myTab(workIn(SENT_IN, query)),
    "/my/review-fail": (query) => myTab(workIn(REFUSED, query)),
  },
};

export async function findTarget(route: string, source: LinkSource): Promise<Target | undefined> {
  const path = pathOf(route);
  const query = new URLSearchParams(route.slice(path.length));
  // The code is read before the finder runs, so it is kept even if the link then leads nowhere.
  const code = inviteCodeIn(query);
  // Inside the app, a link to a circle post without a code clears the stored one.
  if (code || (source === "app" && path === "/circle/post")) bestEffort(inviteCode.keep(code));

  // "/post/42" and "/video/9" are looked up as "/post/" and "/video/". Other paths must match a
  // key exactly.
  const find = FINDERS[source][path.replace(/^(\/(post|video|image)\/).+/, "$1")];
  return find?.(query, route);
}

function pathOf(route: string): string {
  return route.replace(/\?.*/, "");
}

function asItIs(_: URLSearchParams, route: string): Target {
  return { location: route };
}

function highlighting(location: string): Finder {
  return (query) => ({ location, args: { highlightId: idIn(query) || null } });
}

/**
 * Without a task number, or if the form still keeps the content of that task, the form opens with
 * nothing given. Otherwise the recipe of the task is fetched and handed over, together with the
 * media found for it.
 */
function formFor(kind: WorkKind): Finder {
  return async (query) => {
    const taskNumber = firstText(query.get("task_no"));
    if (!taskNumber || keepsContentOf(kind, taskNumber)) return formPages[kind].to({});
    const { recipe = {} } = await getAimodelStatus(taskNumber);
    return formPages[kind].to({ recipe, media: await findMedia({ kind, recipe }) });
  };
}

function workIn(reviewState: number, query: URLSearchParams): MyVisit {
  return { publishLocate: { postId: idIn(query), reviewState } };
}

const myTab = (tabArguments: MyVisit) => homePage.to({ selectedIndex: MY_TAB, tabArguments });

const idIn = (query: URLSearchParams) => firstText(query.get("id"));

function personTarget(query: URLSearchParams): Target {
  // The order of these names decides, not the order in the query: "?be_user_id=8&userId=1" gives
  // 1.
  const keys = ["userId", "userid", "be_user_id", "beUserId"];
  const userId = firstText(...keys.flatMap((key) => query.getAll(key)));
  if (!userId) throw new Error("用户不存在");
  return { location: `/other-person-home?userId=${segment(userId)}` };
}

async function postTarget(postId: string, query: URLSearchParams): Promise<Target> {
  const visit = { post: await getPostById(postId), ...wishesIn(query) };
  return isVideo(visit.post) ? videoFeedPage.to(visit) : postPage.to({ ...visit, isPlain: true });
}

async function circlePostTarget(query: URLSearchParams): Promise<Target> {
  const postId = firstText(...query.getAll("post_id"), ...query.getAll("postId"));
  if (!postId) throw new Error("缺少 post_id");

  const post = await getPostById(postId);
  const visit = { post, isFromCircle: true, ...wishesIn(query) };
  // A type of 1 or 2 overrides the kind of the post, so a video with type=1 opens on the post
  // page. A missing type gives undefined, and then the post itself decides.
  const isWantedAsVideo = { "1": false, "2": true }[query.get("type")?.trim() ?? ""];
  if (!(isWantedAsVideo ?? isVideo(post))) return postPage.to(visit);
  // An image with type=2 ends here, since it has nothing to play.
  if (!playbackUrl(post)) throw new Error("该内容不是视频");
  return videoFeedPage.to(visit);
}

function wishesIn(query: URLSearchParams): Partial<PostVisit> {
  // The presence of the key is enough, whatever its value: "?template=0" sets the flag as well.
  return { ...commentsIn(query), ...(query.has("template") && { isTemplate: true }) };
}

function commentsIn(query: URLSearchParams): { comments?: CommentsVisit } {
  const id = firstText(...COMMENT_KEYS.flatMap((key) => query.getAll(key)));
  const rootId = firstText(...THREAD_KEYS.flatMap((key) => query.getAll(key)));
  if (!id) return {};
  // "commentId=8&parent_comment_id=7" pins reply 8 under comment 7. If the root is missing or
  // equals the id, the comment stands at the top level and is highlighted by itself.
  const isReply = rootId !== "" && rootId !== id;
  return { comments: isReply ? { pinned: { rootId, replyId: id } } : { highlightedId: id } };
}
