/*
 * Starts the app twice on the same in-memory IndexedDB, with two former files in a stubbed private
 * folder. The first start breaks off at "b.txt", the second can read both.
 */
import "fake-indexeddb/auto";
import { expect, it, vi } from "vitest";

const former = { "a.txt": "former a", "b.txt": "former b" };

/** A start of the app in a browser whose private folder still holds the former files. */
async function start(breaksOff: boolean) {
  const entries = Object.entries(former).map(([name, text]) => {
    const getFile = async () => {
      if (breaksOff && name === "b.txt") throw new Error("gone");
      return new File([text], name);
    };
    return [name, { kind: "file", getFile }];
  });
  const removeEntry = vi.fn(async () => {});
  const root = { getDirectoryHandle: async () => entries, removeEntry };
  vi.stubGlobal("navigator", { storage: { getDirectory: async () => root } });
  // Loads the module anew, as a fresh start would, while the stored data stays.
  vi.resetModules();
  const { documents } = (await import("./files")).files;
  return {
    removeEntry,
    documents,
    read: async (path: string) => (await documents.read(path))?.text(),
  };
}

it("takes over former files, but none that was written since an earlier try", async () => {
  const first = await start(true);
  expect(await first.read("a.txt")).toBe("former a");
  // The folder must outlive a broken try, since "b.txt" exists nowhere else yet.
  expect(first.removeEntry).not.toHaveBeenCalled();
  await first.documents.write("a.txt", "new a");

  const second = await start(false);
  // "new a" must win, although the folder still offers "former a".
  expect([await second.read("a.txt"), await second.read("b.txt")]).toEqual(["new a", "former b"]);
  expect(second.removeEntry).toHaveBeenCalled();
});
