/*
 * Plays whole conversations between devices that talk to a test server. Opening the same number
 * again gives the same person a second tab or a restart, with the stored messages still there. The
 * cases hold back socket frames, cut connections, fail single requests or edit answers, and then
 * check what each side shows and what is left on the disk. Much of this happens in the background,
 * so many expectations poll until the state is reached.
 */
import { openDB } from "idb";
import { expect, it, onTestFinished, vi } from "vitest";
import { SAMPLE_PEOPLE } from "../../server/sample/people";
import { useTestServer } from "../api/testServer";
import { countOutgoing } from "./countOutgoing";
import type { DmConversation } from "./DmConversation";
import { destroyDmArchive } from "./destroyDmArchive";
import { previewOf } from "./DmMessage";
import { openDevice } from "./testDevice";

const server = useTestServer();

/**
 * Hoisted because vitest moves the `vi.mock` calls above the imports, and a mock that uses this
 * object needs it to exist by then.
 */
const drawing = vi.hoisted(() => ({ isStuck: false }));
vi.mock("../media/limitImageSize", () => ({
  // A promise that never settles keeps a picture in preparation, so that a test can end the app
  // before the upload.
  limitImageSize: (file: File) => (drawing.isStuck ? new Promise(() => {}) : file),
}));
// Uploads nothing and answers with an address made from the file's name. The environment is
// imported inside, since the factory runs apart from the static imports above.
vi.mock("../upload/uploadFile", async () => {
  const { environment } = await import("../api/environment");
  const folder = "media/storage/nimbo-uploads";
  const urlOf = ({ name }: File) => `${environment.apiRootUrl}/${folder}/${name}`;
  return { uploadFile: async (file: File) => urlOf(file) };
});

/** Waits long for answers, since some tests hold them back. */
const PATIENT = { answerMs: 10_000 };
const LIST = "/api/v1/dm/conversations/list";
const HISTORY = "/api/v1/dm/conversations/messages";

type Device = Awaited<ReturnType<typeof openDevice>>;

async function openChat(device: Device, peer: { id: string }, options?: { answerMs: number }) {
  const repository = new device.DmRepository(device.accountId, options);
  const conversation = repository.conversationWith({ id: peer.id });
  await repository.loadMessages(conversation);
  return { repository, conversation };
}

/**
 * Gives texts such as "late failed", the oldest first, so that one comparison covers content,
 * status and order.
 */
const lastOf = ({ messages }: DmConversation, count: number) =>
  messages.slice(-count).map(({ content, status }) => `${content} ${status}`);

const lastFourIds = ({ messages }: DmConversation) =>
  messages.slice(-4).map(({ clientMessageId }) => clientMessageId);

/**
 * Joins the keys and the stored bytes, read as text, into one string. Content stored without
 * encryption would be readable in it. A key that is an array appears as its parts with commas
 * between them.
 */
async function readDisk(): Promise<string> {
  const database = await openDB("secure");
  const [paths, entries] = await Promise.all([
    database.getAllKeys("entries"),
    database.getAll("entries"),
  ]);
  return [...paths, ...entries.map(({ sealed }) => new TextDecoder().decode(sealed))].join();
}

const keptFiles = async () => (await openDB("files")).getAllKeys("files");

function editAnswers(path: string, edit: (text: string) => string): void {
  // Taken before the spy is installed. Calling `fetch` inside the replacement would call the
  // replacement again.
  const send = fetch;
  const spy = vi.spyOn(globalThis, "fetch").mockImplementation(async (url, options) => {
    const answer = await send(url, options);
    // Passing the answer as the second argument keeps its status and headers, so only the body
    // differs. Answers from other paths go through untouched.
    return String(url).includes(path) ? new Response(edit(await answer.text()), answer) : answer;
  });
  onTestFinished(() => spy.mockRestore());
}

/**
 * Needs a `fetch` that records its calls, such as the spy that `editAnswers` installs.
 */
const readReports = () =>
  vi.mocked(fetch).mock.calls.filter(([url]) => String(url).endsWith("/read"));

it("knows after a crash what arrived and what has to be sent again", async () => {
  const [lin, chen] = [await openDevice(0), await openDevice(1)];
  const ofChen = await openChat(chen, lin);
  const before = await openChat(lin, chen, PATIENT);
  // Frames from the server are now collected instead of heard. The first text reaches the server
  // but stays unanswered, and the other three wait behind it in the queue.
  lin.socket().held = [];
  const texts = ["got there", "in turn", "after it", "and last"];
  for (const text of texts) before.repository.sendText(before.conversation, text).catch(() => {});
  await expect.poll(() => lastOf(ofChen.conversation, 1)).toEqual(["got there sent"]);
  expect(lastOf(before.conversation, 4)).toEqual(texts.map((text) => `${text} sending`));
  lin.crash();

  const again = await openDevice(0);
  const { repository, conversation } = await openChat(again, chen);
  // The history shows that the first text arrived. The others never left the queue, and texts
  // found after a crash are marked as failed, not sent again.
  const expected = ["got there sent", "in turn failed", "after it failed", "and last failed"];
  await expect.poll(() => lastOf(conversation, 4)).toEqual(expected);
  // Only the last text is retried, so the other side must end up with two of the four.
  await repository.retryMessage(conversation, conversation.messages.at(-1)!);
  expect(lastOf(conversation, 1)).toEqual(["and last sent"]);
  await expect
    .poll(() => lastOf(ofChen.conversation, 2))
    .toEqual(["got there sent", "and last sent"]);
});

it("sends pictures, and then what was written after them, though the app ends before any is ready", async () => {
  const [lin, chen] = [await openDevice(0), await openDevice(1)];
  const ofChen = await openChat(chen, lin);
  const before = await openChat(lin, chen, PATIENT);
  drawing.isStuck = true;
  const pictures = [".png", ".webp", ".jpg"].map((ending) => new File(["x"], `a${ending}`));
  before.repository.sendImages(before.conversation, pictures).catch(() => {});
  before.repository.sendText(before.conversation, "after them").catch(() => {});
  // Until its upload, a picture has "#" as its content here. The text has to wait behind all
  // three.
  await expect.poll(() => lastOf(before.conversation, 4).join()).toMatch(/^(# sending,){3}after/);
  const order = lastFourIds(before.conversation);
  // The crash may come only when the three files and the text are on the disk, or there would be
  // nothing to resume.
  await expect.poll(keptFiles).toHaveLength(3);
  await expect.poll(readDisk).toContain(order.at(-1));
  lin.crash();

  drawing.isStuck = false;
  // Both tabs find the same unfinished messages. The other side must still get the four ids in
  // their first order, with none repeated among them.
  const tabs = [await openDevice(0), await openDevice(0)];
  await Promise.all(tabs.map((tab) => openChat(tab, chen)));
  await expect.poll(() => lastFourIds(ofChen.conversation)).toEqual(order);
  await expect.poll(keptFiles).toEqual([]);
});

it("shows a message once, even if its answer comes late or twice", async () => {
  const [lin, chen] = [await openDevice(0), await openDevice(1)];
  const { repository, conversation } = await openChat(lin, chen, { answerMs: 30 });
  const socket = lin.socket();
  const held = (socket.held = []) as string[];
  // Without an answer, the courier looks for the message in the history. That one request fails
  // too, so the message counts as failed although the server has it.
  await server.fail({ path: HISTORY, status: 500, times: 1 });
  await expect(repository.sendText(conversation, "late")).rejects.toThrow("发送超时，请稍后重试");
  expect(lastOf(conversation, 1)).toEqual(["late failed"]);

  socket.held = undefined;
  const second = repository.sendText(conversation, "second");
  // The held answers come twice while the second text is still being sent, and once more after it.
  // They must settle the first text without being taken for the answer to the second.
  for (const frame of [...held, ...held]) socket.hear(frame);
  await second;
  for (const frame of held) socket.hear(frame);
  expect(lastOf(conversation, 2)).toEqual(["late sent", "second sent"]);
  expect(conversation.messages.filter(({ content }) => content === "late")).toHaveLength(1);
});

it("sends nothing of a former account over the socket of the next one", async () => {
  const [lin, chen] = [await openDevice(0), await openDevice(1)];
  const ofChen = await openChat(chen, lin);
  const { repository, conversation } = await openChat(lin, chen, PATIENT);
  lin.socket().held = [];
  const sendings = ["last words", "too late"].map((text) =>
    repository.sendText(conversation, text),
  );
  // The first text has arrived but its answer is held, so the second is still in the queue when
  // the repository closes. Both sendings then have to be rejected.
  await expect.poll(() => lastOf(ofChen.conversation, 1)).toEqual(["last words sent"]);
  repository.close();
  lin.disconnect();
  const results = await Promise.allSettled(sendings);
  expect(results.map(({ status }) => status)).toEqual(["rejected", "rejected"]);

  const su = await openDevice(2);
  const ofSu = new su.DmRepository(su.id);
  await ofSu.loadConversations();
  // A frame carries the id of whoever is signed in when it is sent. A text that slipped through
  // would therefore appear as a chat between the next account and this peer.
  expect(ofSu.conversations.map(({ peer }) => peer.id)).not.toContain(chen.id);
  await ofChen.repository.loadMessages(ofChen.conversation);
  expect(lastOf(ofChen.conversation, 1)).toEqual(["last words sent"]);
});

it("stores messages only encrypted, and deletes them at the sign-out", async () => {
  const [lin, chen] = [await openDevice(0), await openDevice(1)];
  const { repository, conversation } = await openChat(lin, chen, PATIENT);
  await repository.sendText(conversation, "between us");
  lin.socket().held = [];
  const sending = repository.sendText(conversation, "under way").catch(() => {});
  await expect.poll(readDisk).toContain(`${lin.id},messages,${chen.id}`);
  // The keys name the account and the peer in plain text, but neither the sent message nor the
  // unfinished one may be readable.
  expect(await readDisk()).not.toMatch(/between us|under way/);
  await expect.poll(() => countOutgoing(lin.id)).toBeGreaterThan(0);

  // Starts while a message is still under way. A failed sending stores its message again, so both
  // are awaited before checking that nothing has come back.
  const destroyed = destroyDmArchive(lin.id);
  repository.close();
  await Promise.allSettled([destroyed, sending]);
  expect(await readDisk()).not.toContain(`messages of ${lin.id}`);
  expect(await countOutgoing(lin.id)).toBe(0);
  // With the list request failing, conversations could only come from the disk, which has to be
  // empty.
  await server.fail({ path: LIST, status: 500, times: 1 });
  const again = await openDevice(0);
  const after = new again.DmRepository(lin.id);
  await expect(after.loadConversations()).rejects.toThrow();
  expect(after.conversations).toEqual([]);
});

it("stores messages again after a sign-out in another tab and a new login", async () => {
  const [lin, chen] = [await openDevice(0), await openDevice(1)];
  const { repository, conversation } = await openChat(lin, chen, { answerMs: 30 });
  // The repository isn't closed here, as the sign-out happens elsewhere. This same instance must
  // be able to store again after the login.
  await destroyDmArchive(lin.id);
  await lin.comeBack();
  lin.disconnect();
  await expect(repository.sendText(conversation, "later")).rejects.toThrow("网络中断");
  expect(await countOutgoing(lin.id)).toBe(1);
});

it("lets one tab send what another could not, and both show it once", async () => {
  const [first, chen] = [await openDevice(0), await openDevice(1)];
  const before = await openChat(first, chen, { answerMs: 30 });
  first.disconnect();
  await expect(before.repository.sendText(before.conversation, "again")).rejects.toThrow(
    "网络中断",
  );

  const second = await openDevice(0);
  const { repository, conversation } = await openChat(second, chen);
  await expect.poll(() => lastOf(conversation, 1)).toEqual(["again failed"]);
  await repository.retryMessage(conversation, conversation.messages.at(-1)!);
  // The first tab still shows its own failed copy. Once connected again, it must recognise the
  // message that the other tab sent and not add a second one.
  await first.connect();
  await expect.poll(() => lastOf(before.conversation, 1)).toEqual(["again sent"]);
  for (const { messages } of [conversation, before.conversation])
    expect(messages.filter(({ content }) => content === "again")).toHaveLength(1);
});

it("moves a conversation to its new list on each device after a follow or a block", async () => {
  const lin = await openDevice(0);
  const repository = new lin.DmRepository(lin.id);
  await repository.loadConversations();
  const stranger = repository.lockedStrangers[0]!;

  // The follow and the block are made after a second device has opened, while the expectations
  // look at the conversation that the first one loaded.
  await openDevice(0);
  const { updateFollowStatus } = await import("../api/follow");
  const { blockUser } = await import("../api/account");
  await updateFollowStatus(stranger.peer.id, true, { eventName: "follow" });
  await expect.poll(() => stranger.mode).toBe("friend");
  await blockUser(stranger.peer.id);
  await expect.poll(() => repository.blockedConversations).toEqual([stranger]);
});

it("lists nobody who was blocked and unblocked without a chat", async () => {
  const peer = SAMPLE_PEOPLE[3]!;
  const lin = await openDevice(0);
  const { blockUser } = await import("../api/account");
  await blockUser(peer.id);
  const repository = new lin.DmRepository(lin.id);
  await repository.loadConversations();
  const blocked = repository.conversationWith(peer);
  // A blocked person is listed even without messages. After the unblocking nothing is left to
  // list, so the conversation has to go.
  expect(repository.blockedConversations).toContain(blocked);
  await repository.unblockPeer(blocked);
  await expect.poll(() => repository.conversations).not.toContain(blocked);
});

it("lists a conversation whose latest message only its history has", async () => {
  // Renames the fields of the latest message, so the list still tells the unread count but not
  // what was written.
  editAnswers(LIST, (text) => text.replaceAll("latest_", "other_"));
  const [lin, zhou] = [await openDevice(0), await openDevice(3)];
  const ofLin = await openChat(lin, zhou, PATIENT);
  zhou.disconnect();
  await ofLin.repository.sendText(ofLin.conversation, "news");

  const repository = new zhou.DmRepository(zhou.accountId);
  const listed = () =>
    repository.conversations.map(({ peer, latestMessage, unreadCount }) =>
      [peer.id, previewOf(latestMessage), unreadCount].join(" "),
    );
  // The first load can't get the history either and shows the count without a text. The second
  // load fills in the message and must keep the count at 1.
  await server.fail({ path: HISTORY, status: 500, times: 1 });
  await repository.loadConversations();
  expect(listed()).toContain(`${lin.id} 暂无消息 1`);
  await repository.loadConversations();
  await expect.poll(listed).toContain(`${lin.id} news 1`);
});

it("uses the API's id for the person, though the stored messages are under the login service's", async () => {
  const chen = await openDevice(1);
  // Gives the login service's id a prefix, so that it differs from the API's id for the same
  // person. The peer's device was opened before this.
  editAnswers("/auth/v1/token", (text) => text.replaceAll('"id":"', '"id":"login-'));
  const before = await openDevice(0);
  expect(before.accountId).not.toBe(before.id);
  const earlier = await openChat(before, chen, { answerMs: 30 });
  before.disconnect();
  await expect(earlier.repository.sendText(earlier.conversation, "kept")).rejects.toThrow();

  const { repository, conversation } = await openChat(await openDevice(0), chen, PATIENT);
  await expect.poll(() => lastOf(conversation, 1)).toEqual(["kept failed"]);
  await repository.retryMessage(conversation, conversation.messages.at(-1)!);
  // An own message that comes back under the API's id must not be taken for one from somebody
  // else, which would put it in a chat with oneself.
  expect(repository.conversationWith({ id: before.id }).messages).toEqual([]);
  const ofChen = await openChat(chen, before, PATIENT);
  await ofChen.repository.sendText(ofChen.conversation, "got it");
  await expect.poll(() => lastOf(conversation, 2)).toEqual(["kept sent", "got it sent"]);
  expect(conversation.messages.slice(-2).map((each) => conversation.isOwn(each))).toEqual([
    true,
    false,
  ]);
});

it("counts unread messages itself if the server doesn't, and reports them as read", async () => {
  editAnswers(LIST, (text) => text.replaceAll("unread_count", "other"));
  const [lin, chen] = [await openDevice(0), await openDevice(1)];
  const ofChen = await openChat(chen, lin, PATIENT);
  const { repository, conversation } = await openChat(lin, chen);
  repository.markRead(conversation);
  // Nothing has come since the first call, so only one report may go out.
  repository.markRead(conversation);
  await expect.poll(readReports).toHaveLength(1);

  await ofChen.repository.sendText(ofChen.conversation, "news");
  await expect.poll(() => conversation.unreadCount).toBe(1);
  // The list has no count now, and `update` then leaves the conversation's own count as it is. A
  // reload must not reset it to 0.
  await repository.loadConversations();
  expect(conversation.unreadCount).toBe(1);
  repository.markRead(conversation);
  expect(conversation.unreadCount).toBe(0);
  await expect.poll(readReports).toHaveLength(2);
});
