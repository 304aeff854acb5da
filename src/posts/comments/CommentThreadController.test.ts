/*
 * Runs the comment thread against a test server, from the draft through the controller and
 * repository to the stored comments. Many tests act in one thread and then open a second one,
 * which shows what the server holds and not what the first remembers. Failures are arranged on the
 * server or by replacing `fetch` or `load`. Tests that need what starts with a visit, such as kept
 * drafts or the search for a reply, call `onOpen` themselves and end the scope afterwards.
 */
import { beforeEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { blockUser } from "../../api/account";
import { request } from "../../api/request";
import { session } from "../../api/Session";
import { decided } from "../../api/testDecision";
import { useTestServer } from "../../api/testServer";
import { RecordReader } from "../../kernel/RecordReader";
import { createPost } from "../publish/createPost";
import { getPostById } from "../calls/postById";
import { lostPeople } from "../people/lostPeople";
import { readComment } from "./Comment";
import { commentLikes } from "./commentApi";
import { CommentThreadController } from "./CommentThreadController";
import { PostCommentThreadRepository } from "./PostCommentThreadRepository";

// Node can't request a relative address, as `networkReturns` does.
vi.mock("../../platform/networkReturns", () => ({ networkReturns: async () => {} }));

const server = useTestServer({ samples: "people" });
const ADD = "/api/v1/newPost/add/comment";

let postId: string;

// A new post for each test keeps the comments of one test out of the totals and lists of another.
beforeEach(async () => {
  await server.signIn(0);
  const media = { contentType: "VIDEO", mediaUrls: ["/media/clips/city.mp4"] } as const;
  const post = { title: "夜色", description: "城市", scope: 2, isAi: 1, ...media } as const;
  postId = await createPost(post, { once: decided() });
});

/**
 * Loads the first page but doesn't call `onOpen`, so a thread from here neither restores a draft
 * nor looks for a highlighted reply by itself.
 */
async function openThread(options?: ConstructorParameters<typeof CommentThreadController>[1]) {
  const repository = new PostCommentThreadRepository(await getPostById(postId));
  const thread = new CommentThreadController(repository, options);
  await thread.comments.refresh();
  return thread;
}

/**
 * Gives the result of `submit`: true once the comment is published, false if it failed or wasn't
 * allowed.
 */
async function say(thread: CommentThreadController, text: string) {
  thread.draft.setText(text);
  return thread.draft.submit();
}

const texts = (comments: readonly { content: string }[]) => comments.map(({ content }) => content);

describe("sending", () => {
  it("sends a comment once, however often the button is tapped", async () => {
    const thread = await openThread();
    thread.draft.setText("好看");
    // The second call comes while the first is still under way and gets the same promise, which is
    // why both give true for a single comment.
    const sent = await Promise.all([thread.draft.submit(), thread.draft.submit()]);
    expect(sent).toEqual([true, true]);
    expect(thread.draft.text).toBe("");
    expect(texts(thread.comments.items)).toEqual(["好看"]);
    expect(texts((await openThread()).comments.items)).toEqual(["好看"]);
  });

  it("finds a comment again whose answer was lost, and doesn't mistake an earlier one for it", async () => {
    const thread = await openThread();
    // The comment is stored here, but its answer never arrives, so the thread has to find out that
    // it was published.
    await server.fail({ path: ADD, lose_answer: true });
    expect(await say(thread, "好看")).toBe(true);
    expect(texts(thread.comments.items)).toEqual(["好看"]);
    // This time nothing is stored. The earlier comment has the same text, and taking it for the
    // new one would wrongly give true.
    await server.fail({ path: ADD, status: 500 });
    expect(await say(thread, "好看")).toBe(false);
    expect((await openThread()).total).toBe(1);
  });

  it("publishes a comment once, even if a retry can't tell at first whether it is published", async () => {
    const thread = await openThread();
    // With the person's own list failing as well, the thread can't check whether the comment
    // arrived, so the first try has to count as failed and keep the text.
    await server.fail({ path: "/api/v1/newPost/me/comment/list", status: 500 });
    await server.fail({ path: ADD, lose_answer: true });
    expect(await say(thread, "好看")).toBe(false);
    expect(thread.draft.text).toBe("好看");
    // Text and addressee are unchanged and the key is renewed only after a success, so the retry
    // carries the key of the first try and adds no second comment.
    expect(await thread.draft.submit()).toBe(true);
    expect((await openThread()).total).toBe(1);
  });

  it.each([
    ["finds a comment whose answer has no id", false],
    ["loads the comments anew if it can't be found", true],
  ])("%s", async (_, isHidden) => {
    const thread = await openThread();
    const send = fetch;
    // The request still reaches the server, so the comment is really stored. Only the answer is
    // replaced by one with the id 0, and in the second case the person's own list is made to look
    // empty.
    const calls = vi.spyOn(globalThis, "fetch").mockImplementation(async (url, options) => {
      const reply = await send(url, options);
      if (String(url).endsWith(ADD)) return Response.json({ success: true, data: { id: 0 } });
      const isOwnList = String(url).endsWith("/me/comment/list");
      return isHidden && isOwnList ? Response.json({ data: { items: [] } }) : reply;
    });
    onTestFinished(() => calls.mockRestore());
    expect(await say(thread, "好看")).toBe(true);
    // The comments may be loaded anew only after `submit` has finished, so the list has to be
    // waited for.
    await vi.waitFor(() => expect(texts(thread.comments.items)).toEqual(["好看"]));
  });

  it("takes 0 for no thread and no addressee", () => {
    // Both forms of zero are tried, the number for the thread and the text for the addressee.
    const written = { comment_id: 5, parent_comment_id: 0, reply_to_user_id: "0" };
    expect(readComment(new RecordReader(written))).toMatchObject({
      id: "5",
      rootId: undefined,
      addressee: undefined,
    });
  });

  it("keeps what was typed while a comment was on its way", async () => {
    const thread = await openThread();
    // `say` runs up to its first wait before it returns, so "好看" is already taken for sending when
    // the next line replaces the text. The draft is then left alone, because its text no longer
    // equals what was sent.
    const sent = say(thread, "好看");
    thread.draft.setText("还想看");
    await sent;
    expect(thread.draft.text).toBe("还想看");
  });

  it("keeps text and addressee of a reply that failed", async () => {
    const thread = await openThread();
    await say(thread, "好看");
    thread.draft.answer(thread.comments.items[0]!);
    // Only one request fails. The draft is cleared after a success alone, so both the text and the
    // answered comment have to survive.
    await server.fail({ path: ADD, status: 500, times: 1 });
    expect(await say(thread, "谢谢")).toBe(false);
    expect(thread.draft).toMatchObject({ text: "谢谢", answered: { content: "好看" } });
  });

  it("takes no more characters than allowed, as a reader counts them", async () => {
    const thread = await openThread({ longest: 3 });
    // Each family is four emoji of two code units and three joiners, 11 units in all. The text is
    // 33 units long but counts as 3 characters, so nothing is in excess.
    thread.draft.setText("👨‍👩‍👧‍👦👨‍👩‍👧‍👦👨‍👩‍👧‍👦");
    expect(thread.draft).toMatchObject({ excess: 0, canSubmit: true });
    // Five characters with a limit of three leave an excess of 2.
    thread.draft.setText("一二三四五");
    expect(thread.draft).toMatchObject({ excess: 2, canSubmit: false });
    expect(await thread.draft.submit()).toBe(false);
  });

  it("keeps a text for its writer alone", async () => {
    const thread = await openThread();
    // The draft is kept per person only in a thread that has been opened. The same person finds
    // the text after signing in again, while another one starts with an empty input.
    thread.onOpen();
    thread.draft.setText("好看");
    await session.logout();
    await server.signIn(0);
    expect(thread.draft.text).toBe("好看");
    await session.logout();
    await server.signIn(1);
    expect(thread.draft.text).toBe("");
    thread.scope.end();
  });

  it("keeps an unsent reply for the next visit, and drops its addressee if the answered comment is deleted", async () => {
    // Stands for a visit to the page: a new controller that restores the kept draft when it opens.
    const reopen = async () => {
      const thread = await openThread();
      thread.onOpen();
      return thread;
    };
    const thread = await reopen();
    await say(thread, "好看");
    const [asked] = thread.comments.items;
    thread.draft.answer(asked!);
    thread.draft.setText("谢谢");
    // Ending the scope ends the visit, and the unsent reply has to outlast it.
    thread.scope.end();

    const later = await reopen();
    expect(later.draft).toMatchObject({ text: "谢谢", answered: { id: asked!.id } });
    later.scope.end();
    // The deletion goes through a separate thread, so the next visit can learn of it only from the
    // server.
    await (await openThread()).delete(asked!, decided());
    const late = await reopen();
    // The draft comes back with its addressee and loses it once the check is done, hence the wait.
    // The text must stay.
    await vi.waitFor(() => expect(late.draft.answered).toBeUndefined());
    expect(late.draft.text).toBe("谢谢");
    late.scope.end();
  });

  it("drops the addressee who stays listed as deleted, however many comments follow", async () => {
    const thread = await openThread();
    await say(thread, "好看");
    const [asked] = thread.comments.items;
    thread.draft.answer(asked!);
    // Each page gives this same answer and promises more, so a search that waited for the comment
    // to be missing from the list would never end. The deleted mark has to be enough.
    const answer = { items: [{ ...asked!, isDeleted: true }], total: 900, hasMore: true };
    // Replaced only after the comment was written and listed, so that those steps use the real
    // repository.
    const load = vi.spyOn(PostCommentThreadRepository.prototype, "load").mockResolvedValue(answer);
    onTestFinished(() => load.mockRestore());
    thread.onOpen();
    await vi.waitFor(() => expect(thread.draft.answered).toBeUndefined());
    thread.scope.end();
  });

  it("asks a guest to log in", async () => {
    const thread = await openThread();
    const asked = vi.fn();
    const stop = session.loginRequests.listen(asked);
    await session.logout();
    // A guest can fill the draft from code, but `submit` asks for the login and gives false
    // without sending.
    expect(await say(thread, "好看")).toBe(false);
    expect(asked).toHaveBeenCalledOnce();
    stop();
  });
});

describe("paging", () => {
  it("repeats no comment while others are written", async () => {
    const writer = await openThread();
    for (let index = 1; index <= 25; index++) await say(writer, String(index));
    const reader = await openThread();
    // These three push the older comments back on the server, so a next page counted by position
    // alone would repeat some that the reader already has.
    for (const late of ["甲", "乙", "丙"]) await say(writer, late);
    await say(reader, "我");
    await reader.comments.loadMore();
    // The reader's own comment comes first, then 25 down to 1. The three late ones are newer than
    // the reader's first page and don't appear.
    const expected = ["我", ...Array.from({ length: 25 }, (_, index) => String(25 - index))];
    expect(texts(reader.comments.items)).toEqual(expected);
  });

  it("tells a failure from an empty thread", async () => {
    await server.fail({ path: "/api/v1/newPost/get/comment", status: 500, times: 1 });
    const thread = await openThread();
    // A failed first page must not look like an empty thread, and its total stays unknown instead
    // of being 0.
    expect(thread.comments).toMatchObject({ hasFailed: true, isEmpty: false });
    expect(thread.total).toBeUndefined();
    await thread.comments.retry();
    expect(thread.comments.isEmpty).toBe(true);
  });

  it("loads the other comments after one is written where loading had failed", async () => {
    await say(await openThread(), "早");
    await server.fail({ path: "/api/v1/newPost/get/comment", status: 500, times: 1 });
    const thread = await openThread();
    await say(thread, "晚");
    // Writing "晚" succeeds although the list had failed, and it also sets off the loading of the
    // older comment, which arrives later.
    await vi.waitFor(() => expect(texts(thread.comments.items)).toEqual(["晚", "早"]));
    expect(thread.total).toBe(2);
  });
});

describe("replies", () => {
  it("stand below their comment, new ones at once", async () => {
    const thread = await openThread();
    await say(thread, "好看");
    const root = thread.comments.items[0]!;
    for (let index = 1; index <= 12; index++) {
      thread.draft.answer(root);
      await say(thread, String(index));
    }
    // All twelve are shown without a call of `showMore`, since replies written in this thread are
    // kept apart from the loaded pages.
    expect(texts(thread.repliesOf(root).shown)).toHaveLength(12);

    const reader = await openThread();
    const replies = reader.repliesOf(reader.comments.items[0]!);
    // A new reader gets the comment without its replies: 12 hidden, none shown, and a total of 1 +
    // 12 = 13.
    expect([replies.hiddenCount, replies.shown.length, reader.total]).toEqual([12, 0, 13]);
    await replies.showMore();
    // One page brings 10 of the 12 replies.
    expect([replies.shown.length, replies.hasMore]).toEqual([10, true]);
    reader.draft.answer(replies.shown[0]!);
    // Written between two pages, the new reply may come again with the second one. Merging by id
    // has to leave 13 different replies, which are compared without regard to order.
    await say(reader, "新");
    await replies.showMore();
    expect(texts(replies.shown).toSorted()).toEqual(
      [...Array.from({ length: 12 }, (_, index) => String(index + 1)), "新"].toSorted(),
    );
    expect(replies.hasMore).toBe(false);
    replies.hide();
    // Folding hides what was loaded but keeps the count, so all 13 are hidden.
    expect([replies.shown.length, replies.hiddenCount]).toEqual([0, 13]);
  });

  it("that could not be loaded are asked for again", async () => {
    const writer = await openThread();
    await say(writer, "好看");
    writer.draft.answer(writer.comments.items[0]!);
    await say(writer, "谢谢");

    const thread = await openThread();
    const replies = thread.repliesOf(thread.comments.items[0]!);
    await server.fail({ path: "/api/v1/newPost/get/comment", status: 500, times: 1 });
    await replies.showMore();
    // `hasMore` is false after a failure, so the view offers the retry without a second button to
    // unfold.
    expect(replies).toMatchObject({ hasFailed: true, hasMore: false });
    await replies.showMore();
    expect(replies.hasFailed).toBe(false);
    expect(texts(replies.shown)).toEqual(["谢谢"]);
  });

  it("keep the placeholder of their deleted comment until they are deleted too", async () => {
    const thread = await openThread();
    await say(thread, "好看");
    const root = thread.comments.items[0]!;
    thread.draft.answer(root);
    await say(thread, "谢谢");
    await thread.delete(root, decided());
    // The deleted comment no longer counts, but its reply does: 2 - 1 = 1.
    expect(thread.total).toBe(1);
    expect(thread.comments.items).toMatchObject([{ isDeleted: true, content: "" }]);
    // With the last reply gone, nothing is left for the placeholder to hold together, and a newly
    // opened thread has a total of 0.
    await thread.delete(thread.repliesOf(root).shown[0]!, decided());
    expect(thread.repliesOf(root).shown).toEqual([]);
    expect((await openThread()).total).toBe(0);
  });
});

it("refuses to delete what someone else wrote", async () => {
  await say(await openThread(), "好看");
  await server.signIn(1);
  const thread = await openThread();
  const comment = thread.comments.items[0]!;
  expect(thread.isOwn(comment)).toBe(false);
  // The call ends without an error, so the proof is the list of a newly opened thread, where the
  // comment still stands.
  await thread.delete(comment, decided());
  expect(texts((await openThread()).comments.items)).toEqual(["好看"]);
});

it("removes the comments of a person who was blocked", async () => {
  await server.signIn(1);
  await say(await openThread(), "好看");
  await server.signIn(0);
  const thread = await openThread();
  thread.onOpen();
  const { author } = thread.comments.items[0]!;
  await blockUser(author.id);
  // Blocking alone only tells the server. This signal makes an opened thread drop the person's
  // comments.
  lostPeople.send(author.id);
  await vi.waitFor(() => expect(thread.comments.items).toEqual([]));
  expect(thread.total).toBe(0);
  thread.scope.end();
});

it("likes a comment that another device has liked already", async () => {
  const thread = await openThread();
  await say(thread, "好看");
  const comment = thread.comments.items[0]!;
  const body = { comment_id: comment.id, post_id: postId };
  // Sent past the thread and `commentLikes`, so this device still takes the comment for not liked.
  // Its own like must leave it on, with 1 like and not 2.
  await request("POST", "/api/v1/newPost/like/comment", { body });
  await thread.like(comment);
  expect(commentLikes.isOn(comment.id)).toBe(true);
  expect((await openThread()).comments.items[0]).toMatchObject({ isLiked: true, likes: 1 });
});

describe("a message about a reply", () => {
  it("brings its thread to the top, with the reply before the others", async () => {
    const writer = await openThread();
    await say(writer, "旧");
    const old = writer.comments.items[0]!;
    for (const text of ["回一", "回二"]) {
      writer.draft.answer(old);
      await say(writer, text);
    }
    for (let index = 0; index < 21; index++) await say(writer, String(index));

    const second = writer.repliesOf(old).shown[1]!;
    // Shaped like the data of a message, with one of the two replies and an entry that is no
    // record. The bad entry has to be skipped without losing the rest.
    const payload = {
      comment_id: old.id,
      post_id: postId,
      user_id: old.author.id,
      user_name: "我",
      content: "旧",
      reply_count: 2,
      replies: [{ comment_id: second.id, content: "回二", parent_comment_id: old.id }, "坏"],
    };
    const root = readComment(new RecordReader(payload));
    const pinned = { rootId: old.id, replyId: second.id, root };
    const thread = await openThread({ pinned });
    // The pinned comment comes before the newest one, although it is the oldest of all.
    expect(texts(thread.comments.items.slice(0, 2))).toEqual(["旧", "20"]);
    const replies = thread.repliesOf(thread.comments.items[0]!);
    expect(texts(replies.shown)).toEqual(["回二"]);
    await replies.showMore();
    // The pinned reply stays in front of "回一", the older one that is loaded now.
    expect(texts(replies.shown)).toEqual(["回二", "回一"]);

    await thread.comments.loadMore();
    // The next page reaches the place where the pinned comment really stands, and it must not be
    // listed a second time.
    expect(thread.comments.items.filter(({ id }) => id === old.id)).toHaveLength(1);

    await thread.delete(second, decided());
    await thread.comments.refresh();
    // With the reply deleted there is nothing to point to, so a refresh puts the newest comment
    // first again.
    expect(texts(thread.comments.items.slice(0, 1))).toEqual(["20"]);
  });

  it("finds the reply on a later page of replies, in a thread on a later page", async () => {
    const writer = await openThread();
    await say(writer, "旧");
    const old = writer.comments.items[0]!;
    // Replies come 10 to a page, so the last of the 15 is not on the first one.
    for (let index = 0; index < 15; index++) {
      writer.draft.answer(old);
      await say(writer, `回${index}`);
    }
    const last = writer.repliesOf(old).shown.at(-1)!;
    for (let index = 0; index < 25; index++) await say(writer, String(index));

    const repository = new PostCommentThreadRepository(await getPostById(postId));
    // No `root` is given this time, so the thread has to be fetched from the server before it can
    // stand at the top.
    const pinned = { rootId: old.id, replyId: last.id };
    const thread = new CommentThreadController(repository, { pinned });
    thread.onOpen();
    await vi.waitFor(() => expect(thread.highlightedId).toBe(last.id));
    const [first] = thread.comments.items;
    expect(texts([first!, thread.repliesOf(first!).shown[0]!])).toEqual(["旧", "回14"]);
    thread.scope.end();

    // Without the id of its thread, the reply is found too, but not moved to the top.
    const sought = new CommentThreadController(repository, { highlightedId: last.id });
    sought.onOpen();
    await vi.waitFor(() => expect(sought.highlightedId).toBe(last.id));
    // Comments are listed from new to old, so the sought thread stays at the end of what was
    // loaded, and its reply keeps the last place as well.
    const head = sought.comments.items.at(-1)!;
    expect(texts([head, sought.repliesOf(head).shown.at(-1)!])).toEqual(["旧", "回14"]);
    sought.scope.end();
  });
});
