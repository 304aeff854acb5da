/*
 * Runs the script market's client functions against a test server, from publishing and buying to
 * taking a script down. Each test starts signed in as person 0, mostly the author, and switches
 * accounts to see the same script as a buyer or a stranger. Since the server answers by who is
 * signed in, the order of `signIn` calls and deeds matters throughout.
 */
import { beforeEach, expect, it } from "vitest";
import { SAMPLE_PEOPLE } from "../../server/sample/people";
import { blockUser } from "./account";
import { request } from "./request";
import {
  createScript,
  type CreateScriptRequest,
  deleteScript,
  downloadScript,
  fetchScriptDetail,
  fetchScripts,
  purchaseScript,
} from "./scriptMarket";
import { getAllProjects, unsavedScript } from "./scripts/projects";
import { saveScript } from "./scripts/saveScript";
import { session } from "./Session";
import { decided } from "./testDecision";
import { useTestServer } from "./testServer";

const server = useTestServer({ samples: "people" });
beforeEach(() => server.signIn(0));

const TERMS = { method: "alipay", checkoutId: "cart" } as const;
/**
 * Holds details that a preview must leave out, such as the character's background and the scenes
 * themselves.
 */
const scriptData = {
  characters: [{ name: "小渔", role: "主角", background: "她早就知道" }],
  episodes: [{ title: "第十封信", description: "只有一张船票", scenes: [{ id: "1" }] }],
};
/**
 * `changes` is spread last, so it overrides the defaults: a free, public script without a project.
 */
function publish(changes: Partial<CreateScriptRequest> = {}) {
  const script = { title: "灯塔", genre: "爱情", description: "海边的故事", scriptData };
  const offer = { tags: ["书信"], isPublic: true, price: 0 };
  return createScript({ ...script, ...offer, ...changes }, decided());
}

it("shows strangers a preview, and buyers the whole script for good", async () => {
  const { id } = await publish();
  expect((await fetchScriptDetail(id)).scriptData).toMatchObject(scriptData);

  await server.signIn(1);
  // Of the episode's scenes only their number is left, here 1, and the character's `background` is
  // gone.
  const preview = {
    characters: [{ name: "小渔", role: "主角" }],
    first_episode: { title: "第十封信", scene_count: 1, preview: "只有一张船票" },
  };
  expect(await fetchScriptDetail(id)).toMatchObject({ isPurchased: false, episodeCount: 1 });
  expect((await fetchScriptDetail(id)).scriptData).toEqual(preview);
  await expect(downloadScript(id)).rejects.toThrow("购买后才能导入剧本");
  await expect(deleteScript(id, decided())).rejects.toThrow("只能修改自己的内容");

  // At price 0 the purchase completes at once, without a payment address.
  const order = await purchaseScript(id, TERMS, "first");
  expect(order).toMatchObject({ amount: 0, status: "completed" });
  // The app repeats the call like this after a lost answer.
  expect(await purchaseScript(id, TERMS, "first")).toEqual(order);
  // A new key makes this a second purchase, which the server refuses and `receiptOf` turns into
  // "owned".
  expect(await purchaseScript(id, TERMS, "second")).toEqual({ status: "owned" });

  // After the author takes the script down, its buyer still sees, lists and downloads it, while
  // person 2, who never bought it, gets neither the detail nor a list entry.
  await server.signIn(0);
  await deleteScript(id, decided());
  await server.signIn(1);
  expect((await fetchScriptDetail(id)).isPurchased).toBe(true);
  expect((await fetchScripts(1)).items).toContainEqual(expect.objectContaining({ id }));
  expect(await downloadScript(id)).toEqual(scriptData);
  await server.signIn(2);
  await expect(fetchScriptDetail(id)).rejects.toThrow("内容不存在或已下架");
  expect(JSON.stringify(await fetchScripts(1))).not.toContain(id);
});

// Here the price isn't 0, so the order stays pending, and the download stays refused, until the
// payment is confirmed.
it("gives a buyer the script once it is paid, even if it is off the market by then", async () => {
  const { id } = await publish({ price: 9.9 });
  await server.signIn(1);
  const order = await purchaseScript(id, TERMS, "dear");
  // Also narrows the type, since only some receipts have `amount` and `paymentUrl`.
  if (order.status !== "pending") throw new Error("It should cost something");
  expect(order.amount).toBe(9.9);
  await expect(downloadScript(id)).rejects.toThrow("购买后才能导入剧本");

  await server.signIn(0);
  // The script is taken down between order and payment on purpose: confirming must still hand it
  // over.
  await deleteScript(id, decided());
  await fetch(`${order.paymentUrl}/confirm`, { method: "POST" });
  await server.signIn(1);
  expect(await downloadScript(id)).toEqual(scriptData);
});

it("hides the scripts of blocked authors, except those that the person has bought", async () => {
  // Without a `projectId` each call makes a script of its own, even with equal contents.
  const [bought, other] = [await publish(), await publish()];
  await server.signIn(2);
  await purchaseScript(bought.id, TERMS, "first");
  // Blocking comes after the purchase, so the same author has one script that must stay visible
  // and one that must vanish.
  await blockUser(SAMPLE_PEOPLE[0].id);

  const listed = (await fetchScripts(1)).items.map(({ id }) => id);
  expect(listed).toContain(bought.id);
  expect(listed).not.toContain(other.id);
  await expect(fetchScriptDetail(other.id)).rejects.toThrow("内容不存在或已下架");
});

it("lists what is public, by genre and newest first", async () => {
  const older = await publish({ genre: "恐怖" });
  const newer = await publish({ genre: "恐怖" });
  await publish({ genre: "爱情" });
  const hidden = await publish({ genre: "恐怖", isPublic: false });
  // Signed out, so the list holds what anybody may see, and even the author's own hidden script
  // can't be opened.
  await session.logout();
  const { items, hasMore } = await fetchScripts(1, "恐怖");
  expect(items.map(({ id }) => id)).toEqual([newer.id, older.id]);
  expect(hasMore).toBe(false);
  // "全部" is sent as no genre at all, so the list gains at least the 爱情 script.
  expect((await fetchScripts(1, "全部")).items.length).toBeGreaterThan(items.length);
  await expect(fetchScriptDetail(hidden.id)).rejects.toThrow("内容不存在或已下架");
});

// The shared `projectId` ties both offers together: the second call keeps the id and the purchase
// count of 1, but takes over the new title and price.
it("replaces a script's offer with the next one, and its buyers keep what they bought", async () => {
  const projectId = crypto.randomUUID();
  const { id } = await publish({ projectId, coverImage: "/media/art/cover.svg" });
  await server.signIn(1);
  await purchaseScript(id, TERMS, "former");

  await server.signIn(0);
  const changes = { title: "新灯塔", price: 30, scriptData: { title: "新灯塔" } };
  const next = await publish({ projectId, ...changes });
  expect(next).toMatchObject({ id, title: "新灯塔", price: 30, purchaseCount: 1 });
  // The second offer names no cover, and the first one's must not linger: an offer is replaced as
  // a whole, not merged.
  expect(next.coverImage).toBeUndefined();
  await server.signIn(1);
  expect(await purchaseScript(id, TERMS, "again")).toEqual({ status: "owned" });
  // The buyer gets the contents from the time of purchase, not `{ title: "新灯塔" }`.
  expect(await downloadScript(id)).toEqual(scriptData);

  await server.signIn(0);
  await deleteScript(id, decided());
  // Publishing the project again after the removal brings back the same id.
  expect((await publish({ projectId })).id).toBe(id);
});

/**
 * Reads the first project of whoever is signed in, so it depends on the last `signIn`.
 */
const offer = async () => (await getAllProjects())[0]?.marketScriptId;

it("tells the author alone which of their scripts are on offer", async () => {
  const projectId = crypto.randomUUID();
  const known = unsavedScript(projectId);
  await saveScript(known.script.copyWith({ title: "灯塔" }), known, "script");
  expect(await offer()).toBeUndefined();

  const { id } = await publish({ projectId });
  expect(await offer()).toBe(id);
  // Another person publishes under the same project id, which must neither reveal it nor take over
  // the first author's offer.
  await server.signIn(1);
  await publish({ projectId });
  // Uses the bare `request`, since `fetchScriptDetail` copies only known fields and would hide a
  // leaked project id.
  expect(JSON.stringify(await request("GET", `/api/v1/scripts/${id}`))).not.toContain(projectId);
  await server.signIn(0);
  expect(await offer()).toBe(id);
  await deleteScript(id, decided());
  expect(await offer()).toBeUndefined();
});
