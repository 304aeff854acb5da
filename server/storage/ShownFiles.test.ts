/*
 * Stores small files, puts their addresses into documents, then removes or changes these documents
 * and asks the storage which files it still has. No test calls the hiding itself: it has to follow
 * from the change to the document. All tests share one store and the account `lin`, so each uses
 * file names and phone numbers of its own.
 */
import { afterAll, expect, it, vi } from "vitest";
import { Backend } from "../Backend";
import { openStore } from "../store";

const store = openStore();
// The samples open backends too, with clocks of earlier days.
const [backend] = [new Backend(store, Date.now), new Backend(store, () => 0)];
const { accounts, assets, marketScripts, storage } = backend;
afterAll(async () => {
  await storage.close();
  store.close();
});

const lin = accounts.add(accounts.draft("13900000001"));
const bytes = Buffer.from("a");
/**
 * The storage knows a file by its key, which is what follows the bucket in the address. A hidden
 * file counts as not there.
 */
const isThere = (url: string) => storage.has(url.split("nimbo-uploads/")[1]!);
const upload = (name: string) => storage.add(`uploads/${lin.id}/${name}.jpg`, "image/jpeg", bytes);

it("hides a picture made by AI with its small copy, once its asset and all else that shows it are gone", async () => {
  // These keys don't contain the account, so the owner is passed along.
  const add = (name: string) => storage.add(`made/${name}.jpg`, "image/jpeg", bytes, lin.id);
  const [url, thumbnailUrl] = [await add("sea-1"), await add("sea-1-small")];
  const result = { type: "image", url, thumbnailUrl, width: 64, height: 64 } as const;
  const origin = {
    accountId: lin.id,
    taskId: "1",
    prompt: "海",
    model: "",
    params: {},
    createdAt: 0,
  };
  const [asset] = assets.add([result], origin);
  const scripts = backend.projects;
  const script = scripts.add(lin.id, { cover_image_url: url });

  assets.remove(lin.id, asset!.id);
  // The script names only the large picture, yet the small copy has to stay with it.
  expect([url, thumbnailUrl].map(isThere)).toEqual([true, true]);
  scripts.remove(script);
  expect([url, thumbnailUrl].map(isThere)).toEqual([false, false]);
  // Files hidden a moment ago must outlive this call, or the avatar below couldn't bring both
  // back.
  await storage.deleteHidden();
  accounts.change(lin, { avatarUrl: url });
  expect([url, thumbnailUrl].map(isThere)).toEqual([true, true]);
});

const details = {
  title: "灯塔",
  description: "",
  genre: "剧情",
  tags: [],
  content: {},
  isPublic: true,
  price: 0,
};

it("hides the cover of a withdrawn offer, unless somebody has bought it", async () => {
  const chen = accounts.add(accounts.draft("13900000002"));
  const covers = [await upload("sold"), await upload("unsold")];
  const [sold, unsold] = covers.map((coverUrl) =>
    marketScripts.offer(lin, { ...details, coverUrl }),
  );
  backend.shop.buy(chen, sold!, "灯塔", { method: "alipay", checkoutId: undefined });
  // Both offers are withdrawn alike, so only the purchase can make the difference.
  for (const { id } of [sold!, unsold!]) marketScripts.withdraw(id, lin);
  expect(covers.map(isThere)).toEqual([true, false]);
});

// The counts lie on both sides of `FEW`, which is 10: 2 files are sought by their names, 20 by one
// mark common to all.
it.each([2, 20])(
  "hides %i files at once, without the one that another script shows",
  async (count) => {
    const urls = [];
    for (let index = 0; index < count; index++) urls.push(await upload(`${count}-${index}`));
    const scripts = backend.projects;
    const script = scripts.add(lin.id, {});
    for (const url of urls) scripts.addEpisode(script, { thumbnail_url: url });
    scripts.add(lin.id, { cover_image_url: urls[0]! });
    // The spy starts after the setup, so it counts only the lookups that the removal causes.
    const lookUp = vi.spyOn(storage, "ownerOf");
    scripts.remove(script);
    expect(urls.filter(isThere)).toEqual([urls[0]]);
    // One lookup for each file shows that the script and its episodes are handled as one change,
    // not one by one.
    expect(lookUp).toHaveBeenCalledTimes(count);
    lookUp.mockRestore();
  },
);

it("leaves files alone that never were in anything, and those of other people", async () => {
  const draft = await upload("draft");
  const chen = accounts.add(accounts.draft("13900000003", { avatarUrl: draft }));
  // The file lies in lin's folder. A change to chen's account may hide only files that chen owns.
  accounts.change(chen, { avatarUrl: "" });
  expect(isThere(draft)).toBe(true);
});
