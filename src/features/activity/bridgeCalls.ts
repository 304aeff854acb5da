/*
 * Answers the calls that a web page sends to the app: looks the method up in a table, runs its
 * handler and turns the outcome into a reply. A handler returns nothing for plain success, returns
 * a refusal with a code of its own, or throws, which becomes NATIVE_ERROR. An answer may carry a
 * step for afterwards, which ActivityWebViewController runs once it has sent the reply, so the
 * page is answered before the web view closes or a picker opens.
 */
import { session } from "../../api/Session";
import type { RecordReader } from "../../kernel/RecordReader";
import { services } from "../../kernel/ServiceLocator";
import { getPostById } from "../../posts/calls/postById";
import { PostShareSheet } from "../../posts/share/PostShareSheet";
import { AppLinks } from "../../services/AppLinks";
import { ShareBottomSheet } from "../../services/share/ShareBottomSheet";
import { shareLinkTo, targetIdIn } from "./activityLinks";
import { publishFromAlbum, publishFromAssets } from "./publishForActivity";

export interface Caller {
  readonly title: string;
  readonly shareThumbUrl?: string | undefined;
  readonly address: string;
  readonly targetId: string;
  /**
   * A function rather than a flag, since the web view may close while a handler waits for the
   * user.
   */
  readonly isOpen: () => boolean;
  readonly close: () => void;
}

type Code = "INVALID_PARAMS" | "NO_METHOD" | "NOT_AUTH" | "NATIVE_ERROR";

/**
 * Pages get the message word for word, and the tests pin some of the wording.
 */
export type Reply =
  | { readonly ok: true; readonly result?: object }
  | { readonly ok: false; readonly code: Code; readonly message: string };

interface Answer {
  readonly reply: Reply;
  readonly afterwards?: () => unknown;
}

type Call = (parameters: RecordReader, caller: Caller) => Promise<Answer | void>;

const DONE: Answer = { reply: { ok: true } };

/** Calls that our own web pages may make. */
const CALLS = new Map<string, Call>([
  ["bridge.ping", ping],
  ["publish.fromAssets", asMember(publishFromAssets)],
  ["bridge.publishFromAssets", asMember(publishFromAssets)],
  ["publish.fromAlbum", asMember(publishFromAlbum)],
  ["bridge.publishFromAlbum", asMember(publishFromAlbum)],
  ["share.panel", share],
  ["share.open", share],
  ["share.post", sharePost],
  ["video.openDetail", openPost],
  ["app.openPage", openPage],
  ["bridge.openPage", openPage],
]);

export async function answerCall(
  method: string,
  parameters: RecordReader,
  caller: Caller,
): Promise<Answer> {
  // A Map finds nothing but its own entries; a plain object would also find inherited names such
  // as `constructor`.
  const call = CALLS.get(method);
  if (!call) return refusal("NO_METHOD", `unknown method: ${method}`);
  try {
    // The `await` has to stay inside the `try`: a returned promise that rejects later would get
    // past the `catch`, and the page would get no reply.
    return (await call(parameters, caller)) ?? DONE;
  } catch (error) {
    return refusal("NATIVE_ERROR", error instanceof Error ? error.message : String(error));
  }
}

const refusal = (code: Code, message: string): Answer => ({ reply: { ok: false, code, message } });

/** Identifies the app to web pages, in the same words on every device. */
async function ping(): Promise<Answer> {
  const result = { channel: "NimboNative", platform: "android", app: "nimbo" };
  return { reply: { ok: true, result } };
}

type Publish = (parameters: RecordReader, caller: Caller) => Promise<void>;

/**
 * Wraps a publishing function so that it needs a login. The page hears of success once the user is
 * logged in, before anything is picked, and so doesn't learn whether a post came of it.
 */
function asMember(publish: Publish): Call {
  return async (parameters, caller) => {
    if (!(await session.login())) return refusal("NOT_AUTH", "not logged in");
    return { ...DONE, afterwards: () => publish(parameters, caller) };
  };
}

async function share(parameters: RecordReader, caller: Caller): Promise<Answer | void> {
  // A post's id turns the call into sharing that post, and the link and texts are ignored.
  if (postIdIn(parameters)) return sharePost(parameters);

  const link = parameters.filledText("url") ?? caller.address;
  // The page's own id comes first, then the one in the link, then the campaign's. `targetIdIn`
  // gives an empty string when it finds none, hence `||` there.
  const id = parameters.filledText("share_id", "shareId") ?? (targetIdIn(link) || caller.targetId);
  // The first web address among the images serves as the thumbnail if the activity has none.
  const picture = parameters.textOrTexts("images").find((url) => /^https?:/i.test(url));
  await ShareBottomSheet.show({
    title: parameters.filledText("title") ?? caller.title,
    description: parameters.filledText("content", "text"),
    thumbnailUrl: caller.shareThumbUrl ?? picture,
    link: shareLinkTo(link, id),
    ...(id && { shared: { id, type: "activity" } }),
  });
}

async function sharePost(parameters: RecordReader): Promise<Answer | void> {
  const postId = postIdIn(parameters);
  if (!postId) return refusal("INVALID_PARAMS", "postId is required for share.post");
  // If the post can't be fetched, the error reaches answerCall, which reports it as NATIVE_ERROR.
  await PostShareSheet.showPlain(await getPostById(postId));
}

async function openPost(parameters: RecordReader): Promise<void> {
  const postId = postIdIn(parameters);
  if (!postId) throw new Error("Exception: postId is required for video.openDetail");
  // Encoding keeps the id within one part of the path: `a/b` becomes `a%2Fb`.
  await services.find(AppLinks).openAppLink(`/post/${encodeURIComponent(postId)}`);
}

async function openPage(parameters: RecordReader, { close }: Caller): Promise<Answer> {
  const link = parameters.text("link", "url", "path", "route").trim();
  if (!link) throw new Error("Exception: link is required for app.openPage");
  if (!(await services.find(AppLinks).openAppLink(link)))
    throw new Error(`Exception: invalid app link: ${link}`);
  // Closing has to wait, because the reply still goes out through this web view's frame.
  return wantsToClose(parameters) ? { ...DONE, afterwards: close } : DONE;
}

const postIdIn = (parameters: RecordReader) => parameters.text("postId", "post_id").trim();

function wantsToClose(parameters: RecordReader): boolean {
  const wish = parameters.value("close", "closeWebView", "close_webview");
  // The number 2 closes the page, but the text "2" doesn't. `true` and " YES " close it, too; a
  // missing value becomes the text "undefined" and leaves it open.
  return typeof wish === "number" ? wish !== 0 : /^\s*(1|true|yes|y)\s*$/i.test(String(wish));
}
