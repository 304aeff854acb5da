/*
 * Tests the AssetsController against the test server, with the confirming dialog and the loading
 * cover replaced. Each test signs in as person 0, opens a controller and acts through its public
 * methods, as the page would. The outcomes are read from the selection, the tabs' lists and, after
 * deleting, the server itself.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { getUserAssets } from "../../api/assets";
import { useTestServer } from "../../api/testServer";
import type { AssetsVisit } from "../../posts/publish/pickAssets";
import { postDrafts } from "../../saved/postDrafts";
import { confirm } from "../../ui/confirm";
import { AssetsController } from "./AssetsController";

// Vitest hoists these mocks above the imports, so the controller gets them too. The dialog agrees
// at once, which lets each delete() go ahead.
vi.mock("../../ui/confirm", () => ({ confirm: vi.fn(async () => true) }));
vi.mock("../../ui/showLoading", () => ({ showLoading: () => () => {} }));

const server = useTestServer();
beforeEach(async () => void (await server.signIn(0)));

/**
 * Waits for the first tab's list, so that a test can use its items straight away. With a filter
 * that first tab is the only one.
 */
async function open(visit: AssetsVisit = {}) {
  const assets = new AssetsController(visit, () => {});
  assets.onOpen();
  const { list } = assets.tabs[0]!;
  await vi.waitFor(() => expect(list.state).toBe("ready"));
  return { assets, list };
}

it("removes deleted works from every tab, and keeps those that couldn't be deleted", async () => {
  const { assets, list } = await open();
  // The tab is changed before anything is pressed, because show() ends a selection that isn't a
  // picker's.
  assets.show(1);
  const pictures = assets.tabs[1]!.list;
  await vi.waitFor(() => expect(pictures.state).toBe("ready"));
  const [first, second, third] = pictures.items;
  for (const asset of [first!, second!, third!]) assets.press(asset);

  // The first delete() has to use up both failures, as the next one is expected to succeed.
  // Deleting stops at the second work, so the third stays selected without having been tried.
  await server.fail({ path: `/api/v1/user-assets/${second!.id}`, status: 500, times: 2 });
  await assets.delete();
  expect(assets.selection.items).toEqual([second, third]);
  expect([...list.items, ...pictures.items].map(({ id }) => id)).not.toContain(first!.id);

  await assets.delete();
  expect(assets.selection.isOn).toBe(false);
  // Asks the server anew, to prove that the works are gone there and not just from the lists.
  const left = (await getUserAssets(1, "image")).items.map(({ id }) => id);
  expect(left).toEqual(pictures.items.map(({ id }) => id));
});

it("says before it deletes works whether a draft uses one of them", async () => {
  const { assets, list } = await open();
  const [first, second, third] = list.items;
  await postDrafts.save({ media_items: [{ file_path: third!.assetUrl }] });
  for (const works of [[first!], [second!, third!]]) {
    for (const work of works) assets.press(work);
    await assets.delete();
  }
  // The mock may still hold calls from earlier tests, so only the last two count: the first work
  // alone isn't in the draft, while the second group contains the third work, which is.
  const warned = vi.mocked(confirm).mock.calls.map(([{ text }]) => text!.includes("草稿"));
  expect(warned.slice(-2)).toEqual([false, true]);
});

it("limits how many works can be picked. If only one can, another one replaces it", async () => {
  const visit = { isPickerMode: true, pickerAssetFilter: "image" } as const;
  const some = await open({ ...visit, maxSelection: 2 });
  const [first, second, third] = some.list.items;
  // A picker starts with its selection on, so plain taps choose. The third tap exceeds the limit
  // of 2 and is refused, and the others keep the order of tapping.
  for (const asset of [second!, first!, third!]) some.assets.tap(asset);
  expect(some.assets.selection.items).toEqual([second, first]);

  const { assets } = await open({ ...visit, maxSelection: 1 });
  for (const asset of [first!, second!]) assets.tap(asset);
  expect(assets.selection.items).toEqual([second]);
});

it("accepts no picture in a picker for videos, even if the server sent one", async () => {
  const { assets } = await open({ isPickerMode: true, pickerAssetFilter: "video" });
  // The picture is passed in directly, since the picker's own list is requested for videos alone.
  assets.tap((await getUserAssets(1, "image")).items[0]!);
  expect(assets.selection.items).toEqual([]);
});

it("clears the works and the selection when another person logs in", async () => {
  const { assets, list } = await open();
  const [former] = list.items;
  assets.press(former!);
  await server.signIn(1);
  // The lists are already empty here, before the new person's works arrive; the wait below is for
  // those.
  expect([assets.selection.items, list.items]).toEqual([[], []]);
  await vi.waitFor(() => expect(list.items).not.toEqual([]));
  // Compares by content, so the former work would be found even as a new object.
  expect(list.items).not.toContainEqual(former);
});
