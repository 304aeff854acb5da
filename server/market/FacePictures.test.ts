/*
 * Follows one picture from a database record with base64 into the storage, and then through its
 * removal by a stranger and by its owner.
 */
import { buffer } from "node:stream/consumers";
import { expect, it } from "vitest";
import { ObjectStorage } from "../storage/ObjectStorage";
import { openStore } from "../store";
import { FacePictures } from "./FacePictures";

it("moves pictures from the database into the storage, with their addresses and owners", async () => {
  const store = openStore();
  const storage = new ObjectStorage(store, Date.now);
  const former = store.collection("uploads");
  const bytes = Buffer.from("a face");
  const type = "image/png";
  const kept = { id: "old", ownerId: "lin", type, base64: bytes.toString("base64") };
  former.put(kept);

  const pictures = new FacePictures(store, storage);
  await pictures.storeAll();
  // The second run finds no base64 any more and must leave the picture as it is.
  await pictures.storeAll();
  expect(former.all()).toEqual([{ id: "old", ownerId: "lin" }]);
  const shown = pictures.get("old")!;
  expect(shown).toMatchObject({ type, size: bytes.length });
  expect(await buffer(shown.bytes)).toEqual(bytes);

  // A removal by someone who doesn't own the picture is passed over without an error. The owner's
  // takes both the record and the file.
  await pictures.remove("chen", ["/media/uploads/old"]);
  expect(storage.has("faces/old")).toBe(true);
  await pictures.remove("lin", ["/media/uploads/old"]);
  expect([pictures.get("old"), storage.has("faces/old")]).toEqual([undefined, false]);
  await storage.close();
  store.close();
});
