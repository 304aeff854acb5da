/*
 * Tests generation tasks through a whole backend: the life of uploaded references, who may use a
 * face, what is remembered of painted people, the limit on running tasks, and payment with
 * refunds. Each test gets a new store and a clock that it can move. How a task ends is set
 * beforehand with tasks.try, whose outcomes go to the following tasks in order. submit starts a
 * task and returns it at once, while prepare waits for the work and gives a function that delivers
 * the result or throws.
 */
import { readFileSync } from "node:fs";
import { Readable } from "node:stream";
import { buffer } from "node:stream/consumers";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { Backend } from "../Backend";
import { withoutFiles } from "../posts/newPostIn";
import { JOBS } from "../storage/copyJobs";
import { openStore, type Store } from "../store";
import type { Asset, Work } from "./Assets";

const LIN = "lin";
/**
 * What follows this start in an address is the file's key in the storage.
 */
const URL_START = "/media/storage/nimbo-uploads/";

const DAY_MS = 24 * 60 * 60_000;

/**
 * The backend reads this through a closure, so a test passes time by adding to it.
 */
let now: number;
let store: Store;
let backend: Backend;

beforeEach(() => {
  store = openStore();
  now = Date.now();
  backend = new Backend(store, () => now);
});
// The mocks go first, so that closing runs on the real methods, and the store goes last, as tasks
// and storage belong to a backend built on it.
afterEach(async () => {
  vi.restoreAllMocks();
  await backend.tasks.close();
  await backend.storage.close();
  store.close();
});

/**
 * Only a key that was announced with expect counts as a reference; without that, the file is an
 * ordinary upload such as an avatar.
 */
function add(owner: string, { isReference = true } = {}) {
  const key = `uploads/${owner}/${crypto.randomUUID()}.jpg`;
  if (isReference) backend.referenceUploads.expect(key);
  return backend.storage.add(key, "image/jpeg", Buffer.from("a"));
}
const isThere = (url: string) => backend.storage.has(url.slice(URL_START.length));

it("deletes the uploaded references of a task when it ends, and nothing else that it refers to", async () => {
  // Two files are Lin's announced references, one as a source and one as a voice. The third
  // belongs to somebody else and the avatar was never announced, so both must outlive the task.
  const [portrait, voice, stranger] = [await add(LIN), await add(LIN), await add("chen")];
  const avatar = await add(LIN, { isReference: false });
  const work: Work = {
    type: "image",
    prompt: "海",
    width: 64,
    height: 64,
    count: 1,
    params: {},
    sources: [
      { url: portrait },
      { url: stranger },
      { url: avatar },
      { url: "/media/pictures/face.webp" },
    ],
    frames: { voice },
  };
  // The delay leaves time to see that the portrait is still there while the task runs.
  backend.tasks.try({ outcome: "failed", delayMs: 50 });
  const task = backend.tasks.submit(LIN, work);
  expect(isThere(portrait)).toBe(true);
  await vi.waitFor(() => expect(backend.tasks.find(LIN, task.id).state).toBe("failed"));
  expect([portrait, voice, stranger, avatar].map(isThere)).toEqual([false, false, true, true]);

  expect(() => backend.tasks.submit(LIN, work)).toThrow("参考素材已过期");
  // The key of a deleted reference stays taken, so nobody can put another file under an address
  // that was used before.
  const other = backend.storage.put(
    portrait.slice(URL_START.length),
    "image/jpeg",
    Readable.from([Buffer.from("b")]),
  );
  await expect(other).rejects.toThrow("文件已存在");
});

it("removes the addresses of files from the recipe that everybody can read", () => {
  // Addresses occur here in nested fields, in a list, in JSON text and in URL-encoded text. Fields
  // that hold one vanish and the list is emptied, while both texts keep the key with an empty
  // value. The size must survive, although it has a colon too.
  const aiPromptSummary = {
    prompt: "海",
    image_url: { first_frame: "/media/a.jpg", reference_image: ["/media/b.jpg"] },
    audio_url: "https://elsewhere.example/voice.mp3?key=1&until=2",
    task_param: '{"first_frame":"https://elsewhere.example/a.jpg","size":"9:16"}',
    task_params: "last_frame=https%3A%2F%2Felsewhere.example%2Fa.jpg&size=9%3A16",
  };
  expect(withoutFiles(aiPromptSummary)).toEqual({
    prompt: "海",
    image_url: { reference_image: [] },
    task_param: '{"first_frame":"","size":"9:16"}',
    task_params: "last_frame=&size=9%3A16",
  });
});

const picture: Work = { type: "image", prompt: "海", width: 64, height: 64, count: 1, params: {} };

it("keeps a reference of two tasks until both have ended", async () => {
  const { tasks } = backend;
  const url = await add(LIN);
  const work = { ...picture, sources: [{ url }] };
  tasks.try({ outcome: "empty", delayMs: 0 }, { outcome: "empty", delayMs: 0 });
  // Both tasks have to hold the file before either ends, so the endings are called only after both
  // are prepared.
  const endings = await Promise.all([tasks.prepare(LIN, work), tasks.prepare(LIN, work)]);
  // The endings run one after the other: after the first the file is still there, after the second
  // it is gone.
  const stays = endings.map((end) => {
    expect(end).toThrow();
    return isThere(url);
  });
  expect(stays).toEqual([true, false]);
});

it("remembers what painted people look like, and nothing of somebody's photo", async () => {
  const photo = readFileSync(new URL("../media/pictures/face-01.webp", import.meta.url));
  const work = { ...picture, prompt: "一个人在海边" };
  const made = store.collection("made");
  // The photo has to come first. The check reads all records, so the "hair" that the second
  // picture leaves would make it fail.
  (await backend.tasks.prepare(LIN, work, [photo]))();
  expect(JSON.stringify(made.all())).not.toContain("hair");
  (await backend.tasks.prepare(LIN, work))();
  expect(JSON.stringify(made.all())).toContain("hair");
});

it("shows people as they were drawn, from a face of the market and from a smaller copy of a picture", async () => {
  const { facePictures, storage, tasks, workshop } = backend;
  // Paints one picture, delivers it at once and looks up by its address which people were recorded
  // for it.
  const paint = async (work: Partial<Work>) => {
    const [{ url }] = (await tasks.prepare(LIN, { ...picture, ...work }))() as [Asset];
    const { cast } = store.collection<{ id: string; cast: unknown[] }>("made").get(url)!;
    return { url, cast };
  };
  const bought = facePictures.readdress(facePictures.addSample("chen", "cast-innkeeper-1"));
  const innkeeper = await paint({ sources: [{ url: bought, isFace: true }] });
  const look = { cut: "bun", dress: "robe", top: "#c0322e" };
  expect(innkeeper.cast).toMatchObject([look]);
  // These addresses merely resemble that of the sample. The same name in another place must not
  // bring back the innkeeper's look.
  for (const url of ["/media//uploads/cast-innkeeper-1", "/media/art/cast-innkeeper-1.svg"]) {
    const stranger = await paint({ sources: [{ url, isFace: true }] });
    expect(stranger.cast).not.toMatchObject([look]);
  }

  const portrait = { prompt: "戴眼镜的爷爷肖像", width: 240, height: 320 };
  const { url, cast } = await paint(portrait);
  const original = await buffer(storage.read(url.slice(URL_START.length)));
  // Narrowed from 240 to 150 pixels, the copy has other bytes than the original, so it can't be
  // recognised by comparing files.
  const copy = await JOBS.narrow({ picture: original, width: 150 });
  const reply = { statusCode: 200, headers: {}, stream: () => Readable.from([copy]) };
  // Plays the server that the workshop asks for "/media/own.jpg". Although two pictures are
  // ordered, the file may be fetched only once.
  const inject = vi.fn(async () => reply);
  workshop.open({ inject } as never);
  const again = await paint({ sources: [{ url: "/media/own.jpg", isFace: true }], count: 2 });
  expect(again.cast).toEqual(cast);
  expect(inject).toHaveBeenCalledOnce();
});

it("deletes a reference that no task uses, when asked or after a day, and nothing else", async () => {
  const { referenceUploads, storage, tasks } = backend;
  // One reference will be discarded by its owner, one belongs to a task that gets refused, and one
  // is held by a task that never ends. The fourth file is no reference at all.
  const [removed, refused, taken] = [await add(LIN), await add(LIN), await add(LIN)];
  const all = [removed, refused, taken, await add(LIN, { isReference: false })];
  // An upload that was begun but never completed must expire like a finished one.
  const brokenOff = `uploads/${LIN}/half.jpg`;
  referenceUploads.expect(brokenOff);
  const uploadId = await storage.begin(brokenOff, "image/jpeg");
  const submit = (url: string) => tasks.submit(LIN, { ...picture, sources: [{ url }] });
  tasks.try({ outcome: "unaffordable", delayMs: 0 }, { outcome: "endless", delayMs: 0 });

  // One millisecond short of a day, so nothing has expired yet.
  now += DAY_MS - 1;
  expect(() => submit(refused)).toThrow();
  submit(taken);
  // Somebody else asks for this one, which must have no effect. Lin then discards the other three,
  // and only the unused reference among them goes.
  await referenceUploads.discard("chen", refused);
  for (const url of all.filter((each) => each !== refused))
    await referenceUploads.discard(LIN, url);
  await referenceUploads.forgetExpired();
  expect(all.map(isThere)).toEqual([false, true, true, true]);

  // Now a day and a millisecond have passed since the uploads, and the reference of the refused
  // task goes too. The one in use stays.
  now += 2;
  await referenceUploads.forgetExpired();
  expect(all.map(isThere)).toEqual([false, false, true, true]);
  expect(() => storage.partsOf(brokenOff, uploadId)).toThrow("上传任务不存在");
});

it("takes a face on sale as a reference only from those who may use it", async () => {
  const { accounts, faces, facePictures, tasks } = backend;
  const maker = accounts.add(accounts.draft("13900000001"));
  const [url = ""] = await facePictures.add(maker.id, [Buffer.from("GIF89a")]);
  const face = {
    name: "晚晴",
    description: "",
    tags: [],
    imageUrls: [url],
    isPublic: true,
    price: 9,
  };
  faces.add(maker, face);
  const submit = (person: string, address = url) =>
    tasks.submit(person, { ...picture, sources: [{ url: address }] });
  expect(() => submit(LIN)).toThrow("请先购买该人脸");
  // Another spelling of the same address: "/./" changes nothing in a path, %75 is "u", and "?x"
  // adds a query. The check must not depend on how the address is written.
  expect(() => submit(LIN, `${url.replace("/u", "/./%75")}?x`)).toThrow("请先购买该人脸");
  expect(submit(maker.id)).toMatchObject({ state: "running" });
});

it("takes no reference that is too large to be worked on", async () => {
  const { storage, tasks } = backend;
  const url = await add(LIN);
  const object = storage.get(url.slice(URL_START.length));
  // Pretends that the file has 51 MB, just above the limit, which saves storing one that large.
  vi.spyOn(storage, "get").mockReturnValue({ ...object, size: 51 * 1024 ** 2 });
  expect(() => tasks.submit(LIN, { ...picture, sources: [{ url }] })).toThrow("不能超过50MB");
});

it("still tells what a task has made once that was deleted from the assets", async () => {
  const { assets, tasks } = backend;
  const deliver = await tasks.prepare(LIN, picture);
  const [{ id, taskId }] = deliver() as [Asset];
  // Removal only marks the asset: it leaves the list and can't be removed twice, but the task
  // still finds its result.
  assets.remove(LIN, id);
  expect(assets.of(LIN, { page: 1, size: 9 })).toEqual({ items: [], total: 0 });
  expect(() => assets.remove(LIN, id)).toThrow("素材不存在");
  expect(tasks.resultsOf(tasks.find(LIN, taskId))).toMatchObject([{ id }]);
});

it("limits how many tasks one person may have at once", async () => {
  const { tasks } = backend;
  // Seven tasks and one cover make eight, and the ninth is refused. Work started with run counts
  // like submitted tasks, and another person's tasks don't count.
  for (let count = 0; count < 7; count++) tasks.submit(LIN, picture);
  const drawCover = () => tasks.run(LIN, async () => "a cover");
  void drawCover();
  expect(() => tasks.submit(LIN, picture)).toThrow("正在生成的任务较多");
  // submit throws at once, whereas run returns a promise, so its refusal arrives as a rejection.
  await expect(drawCover()).rejects.toThrow("正在生成的任务较多");
  expect(tasks.submit("chen", picture)).toMatchObject({ state: "running" });
});

it("pays a task back once, also if it fails after it was given up", async () => {
  const { accounts, tasks, wallet, workshop } = backend;
  const { id } = accounts.add(accounts.draft("13900000001"));
  wallet.recharge(id, 100, "充值积分");
  // Without this the free allowance could cover the task, and no points would be taken.
  tasks.endAllowance(id);
  const work = new AbortController();
  // Work that hangs until the test aborts it, so that it can fail long after the task was given
  // up.
  const broken = new Promise<never>((_, reject) => work.signal.addEventListener("abort", reject));
  vi.spyOn(workshop, "make").mockReturnValue(broken);
  const told = vi.spyOn(console, "error").mockReturnValue();
  const task = tasks.submit(id, picture, 30);
  expect(wallet.balance(id, "points")).toBe(70);

  // Looking up the task a day later gives it up and returns the 30 points.
  now += DAY_MS;
  expect(tasks.find(id, task.id).state).toBe("failed");
  expect(wallet.balance(id, "points")).toBe(100);
  work.abort();
  // The late failure is reported on the console. Waiting for that makes sure it was dealt with
  // before the balance is read again: a second refund would make it 130.
  await vi.waitFor(() => expect(told).toHaveBeenCalled());
  expect(wallet.balance(id, "points")).toBe(100);
});

it("goes on when a failure can't be stored, as on a full disk, and pays back as soon as there is room", async () => {
  const { accounts, tasks, wallet } = backend;
  const { id } = accounts.add(accounts.draft("13900000001"));
  wallet.recharge(id, 100, "充值积分");
  tasks.endAllowance(id);
  const told = vi.spyOn(console, "error").mockReturnValue();
  tasks.try({ outcome: "failed", delayMs: 10 });
  const task = tasks.submit(id, picture, 30);
  // The store breaks only after the task was stored and paid for, so it is the ending that can't
  // be written.
  const disk = vi.spyOn(store, "transaction").mockImplementation(() => {
    throw new Error("database or disk is full");
  });
  await vi.waitFor(() => expect(told).toHaveBeenCalled());
  expect(tasks.find(id, task.id).state).toBe("running");

  disk.mockRestore();
  // Looking up the task settles the failure that couldn't be stored, so this has to come before
  // the balance is read.
  expect(tasks.find(id, task.id).state).toBe("failed");
  expect(wallet.balance(id, "points")).toBe(100);
});

// Each row gives the case's name, the memberships, and how many pictures they cover: 10 without
// one, 200 with "pro".
it.each([
  ["nobody's membership", [], 10],
  ["a membership", [{ tier: "pro" as const, expiresAt: Infinity }], 200],
])(
  "takes points for what %s doesn't cover, and gives back what a failed task took",
  async (_, own, most) => {
    const { memberships, tasks, wallet } = backend;
    vi.spyOn(memberships, "of").mockReturnValue(own);
    wallet.earn(LIN, "points", 10, "");
    const run = async (outcome: "failed" | "empty" | "endless") => {
      tasks.try({ outcome, delayMs: 0 });
      const { id } = tasks.submit(LIN, picture, 4);
      // An endless task never leaves the running state, so waiting for it would time out.
      if (outcome !== "endless")
        await vi.waitFor(() => expect(tasks.find(LIN, id).state).not.toBe("running"));
    };
    const left = () => [tasks.priceFor(LIN, "image", 4), wallet.balance(LIN, "points")];
    const covered = (index: number) => ({
      id: `covered ${index}`,
      accountId: LIN,
      work: picture,
      startedAt: now,
      state: "done",
      isCovered: true,
    });
    // Uses up all but one of the covered pictures: 9 of 10, or 199 of 200.
    for (let index = 1; index < most; index++) store.collection("tasks").put(covered(index));
    // Neither a failed nor an empty task may use up the last covered picture, so the price is
    // still 0 afterwards.
    await run("failed");
    await run("empty");
    expect(left()).toEqual([0, 10]);
    // A running task does use it up. The next picture costs 4, while a video is still free, as
    // videos are counted apart.
    await run("endless");
    expect([left(), tasks.priceFor(LIN, "video", 5)]).toEqual([[4, 10], 0]);
    // This task costs 4 points, and its failure brings the balance back to 10. The endless one
    // after it keeps them, which leaves 6.
    await run("failed");
    expect(left()).toEqual([4, 10]);
    await run("endless");
    expect(left()).toEqual([4, 6]);
    // After 31 days pictures are covered again, but the points that were spent don't come back.
    now += 31 * DAY_MS;
    expect(left()).toEqual([0, 6]);
  },
);
