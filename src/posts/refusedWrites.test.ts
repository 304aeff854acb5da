import "fake-indexeddb/auto";
import { beforeAll, describe, expect, it, vi } from "vitest";
import { blockUser, deleteAccount, postUserInfoChange, postUserUpdateInfo } from "../api/account";
import { ApiError } from "../api/ApiError";
import { deleteAsset } from "../api/assets";
import { doCheckIn } from "../api/checkIn";
import { acceptDailyTask } from "../api/dailyTasks";
import { unblockConversation } from "../api/directMessages";
import { environment } from "../api/environment";
import { FaceModel } from "../api/FaceModel";
import * as faces from "../api/faces";
import { updateFollowStatus } from "../api/follow";
import { updateFollowedRemarkName } from "../api/peopleLists";
import { generateImage, generateVideo } from "../api/generation";
import { resetPasswordBySms, sendPhoneSms } from "../api/login";
import { doDraw } from "../api/lottery";
import { updateMessageConfig } from "../api/messageConfig";
import { getNimboH5PayUrl } from "../api/orders";
import { exchange } from "../api/points";
import { plainFile } from "../api/testPlainFile";
import * as market from "../api/scriptMarket";
import { deleteProject, generateProjectCover, unsavedScript } from "../api/scripts/projects";
import * as records from "../api/scripts/projectRecords";
import { saveScript } from "../api/scripts/saveScript";
import { generateOutline, generateSceneShots } from "../api/scripts/scriptGeneration";
import { ScriptModel } from "../api/scripts/ScriptModel";
import { concatVideos, generateShotImages, saveSelectedImage } from "../api/shots";
import { decided } from "../api/testDecision";
import { publishVideoToPlatform } from "../api/videoPublish";
import { RecordReader } from "../kernel/RecordReader";
import { GStorage } from "../storage/GStorage";
import { deletePosts } from "./calls/deletePosts";
import { readComment } from "./comments/Comment";
import { commentLikes, createComment, deleteComment } from "./comments/commentApi";
import { likes } from "./marks/interactions";
import { readPost } from "./Post";
import { createPost } from "./publish/createPost";
import { reportPost } from "./reportedPosts";

// Resolves at once, so that code waiting for the connection to return doesn't hold up a test.
// Vitest moves this call above the imports, so they already get the replacement.
vi.mock("../platform/networkReturns", () => ({ networkReturns: async () => {} }));

/**
 * The same id serves as user, post, comment, project and so on. The answers of `standing` carry it
 * too, so a write that looks for its target there can find it.
 */
const id = "1";
const url = "https://api.test/a.mp4";
/**
 * Passed to the writes that take a decision, in place of one that a confirmation dialog would
 * give.
 */
const once = decided();
const event = { eventName: "like" } as const;
const face = FaceModel.fromMap(new RecordReader({ id, user_id: id, name: "周念" }));
const comment = readComment(new RecordReader({ comment_id: id, post_id: id, content: "好" }));
const post = readPost(new RecordReader({ post_id: id, title: "海" }));
const terms = { method: "alipay", checkoutId: id } as const;
const words = { title: "雨夜", description: "", genre: "悬疑" };
const offer = { ...words, scriptData: {}, tags: [], isPublic: true, price: 1 };
const episode = { ...words, episodeId: id, tags: [], category: "", isPublic: true };
const run = { model: "m", prompt: "海", referenceImageUrls: [], watermark: true };
const config = { likeFavorite: true, followed: true, comment: true, review: true };
const work = { title: "海", description: "", contentType: "VIDEO", mediaUrls: [url] } as const;

/**
 * Each entry is a function, because calling the write here would send its request before `fetch`
 * is replaced. The key becomes part of the test's name. A new entry is run against each refusal,
 * so with three refusals it adds three tests.
 */
const WRITES: Readonly<Record<string, () => Promise<unknown>>> = {
  acceptDailyTask: () => acceptDailyTask(1),
  blockUser: () => blockUser(id),
  concatVideos: () => concatVideos([url], id),
  createComment: () =>
    createComment({ postId: id, postUserId: id, content: "好", source: 1 }, event, once),
  createFace: () => faces.createFace(face, once),
  createPost: () => createPost({ ...work, scope: 2, isAi: 1 }, { once }),
  createProject: () => records.createProject(words, once),
  createScript: () => market.createScript(offer, once),
  deleteAccount: () => deleteAccount(once),
  deleteAsset: () => deleteAsset(id, once),
  deleteComment: () => deleteComment(comment, event, once),
  deleteFaceImages: () => faces.deleteFaceImages(id, [url], once),
  deletePosts: () => deletePosts([id], once),
  deleteProject: () => deleteProject(id, once),
  deleteScript: () => market.deleteScript(id, once),
  doCheckIn: () => doCheckIn(once),
  doDraw: () => doDraw(once),
  downloadScript: () => market.downloadScript(id),
  exchange: () => exchange(1, once),
  generateImage: () => generateImage({ ...run, width: 1, height: 1, taskCount: 1 }, once),
  generateOutline: () => generateOutline("悬疑"),
  generateProjectCover: () => generateProjectCover(id, "海", once),
  generateSceneShots: () => generateSceneShots(id, once),
  generateShotImages: () =>
    generateShotImages({ sceneId: id, shotNumber: 1, visualDescription: "海", ratio: "1:1" }, once),
  generateVideo: () =>
    generateVideo({ ...run, resolution: "720p", duration: 5, ratio: "1:1" }, once),
  getNimboH5PayUrl: () => getNimboH5PayUrl(1, once),
  "a like": () => likes.flip(id, post, {}),
  "a like of a comment": () => commentLikes.flip(id, { postId: id }),
  postUserInfoChange: () => postUserInfoChange({ name: "林晚" }),
  postUserUpdateInfo: () => postUserUpdateInfo({ bio: "海" }),
  publishVideoToPlatform: () =>
    publishVideoToPlatform({ ...episode, videoUrl: url, coverUrl: url }, once),
  purchaseFace: () => faces.purchaseFace(id, terms, once),
  purchaseScript: () => market.purchaseScript(id, terms, once),
  // Uses an id of its own, because `reportPost` hides the post on this device before it sends
  // anything. From the second refusal on, the id may already be stored; that skips only the local
  // part, and the request still goes out.
  reportPost: () => reportPost("2", "其他", ""),
  resetPasswordBySms: () => resetPasswordBySms("13800000001", "123456", "nimbo2025", "nimbo2025"),
  // Even an empty history has to end in a rejection, so the call may not treat it as nothing to
  // save.
  saveDialogHistory: () => records.saveDialogHistory(id, []),
  saveScript: () => saveScript(new ScriptModel({ id }), unsavedScript(id), once),
  saveSelectedImage: () => saveSelectedImage(id, 1, url),
  sendPhoneSms: () => sendPhoneSms("13800000001"),
  // This signal is never aborted, so the rejection has to come from the server's answer and not
  // from a cancelled request.
  unblockConversation: () => unblockConversation(id, new AbortController().signal),
  // Gives the same face twice, so the call has to reject even when the two arguments don't differ.
  updateFace: () => faces.updateFace(face, face, once),
  updateFollowedRemarkName: () => updateFollowedRemarkName(id, "晚"),
  updateFollowStatus: () => updateFollowStatus(id, true, event),
  updateMessageConfig: () => updateMessageConfig({ ...config, aiGenerated: true, upgrade: true }),
  updateProject: () => records.updateProject(id, words),
  uploadFaceImage: () => faces.uploadFaceImage(id, plainFile("GIF89a", "a.gif"), once),
};

/**
 * These are factories because the body of a `Response` can be read only once, while a write may
 * send several requests. The page is the subtle case: it has the default status 200, so the status
 * alone looks like success and only the body, which isn't JSON, gives the refusal away.
 */
const REFUSALS: Readonly<Record<string, () => Response>> = {
  "a 500": () => Response.json({ success: false }, { status: 500 }),
  "a 404": () => Response.json({ detail: "Not Found" }, { status: 404 }),
  "a page": () => new Response("<!doctype html><p>系统维护中</p>"),
};

/** Calls that only read, although they are POSTs. They succeed here, and show no change. */
const LOOKS = /\/(me\/comment|user)\/list$/;
/**
 * One body serves different kinds of reads: the entry is listed under both `items` and `assets`,
 * and its ids equal the ones that the writes send.
 */
const standing = () =>
  Response.json({ id, items: [{ id, comment_id: id, post_id: id }], assets: [{ id }], total: 1 });

// Has to run before any write: the requests need a base address, and `reportPost` reads the local
// cache before it sends.
beforeAll(async () => {
  environment.apiRootUrl = "https://api.test";
  await GStorage.init();
});

describe.each(Object.entries(REFUSALS))("when the server answers with %s", (_, refuse) => {
  it.each(Object.entries(WRITES))("%s rejects", async (_name, write) => {
    // Replaced in each test, so that it uses the `refuse` of the current group. Only an explicit
    // "GET" counts as a read by its method; a call without a method is refused unless its address
    // matches `LOOKS`. That pattern is tied to the end of the address, so "/user/list" passes but
    // "/user/list?page=1" doesn't.
    vi.spyOn(globalThis, "fetch").mockImplementation(async (address, { method } = {}) =>
      method === "GET" || LOOKS.test(String(address)) ? standing() : refuse(),
    );
    // Checks the class as well, since a bare rejection could also be a parsing error from the HTML
    // page, which callers couldn't explain to the user.
    await expect(write()).rejects.toBeInstanceOf(ApiError);
  });
});
