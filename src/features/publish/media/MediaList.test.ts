/*
 * Checks that two removals from a MediaList can be undone through the snack bar, the later one
 * first.
 */
import { expect, it } from "vitest";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { MediaItem } from "./MediaItem";
import { MediaList } from "./MediaList";

function undo(): void {
  const bar = CustomSnackBar.actionBar!;
  CustomSnackBar.withdraw(bar);
  bar.action();
}

it("undoes removals one by one, the last one first, and puts each picture back in its place", async () => {
  const pictures = ["a", "b", "c"].map((id) => new MediaItem({ id, kind: "image", url: id }));
  const list = new MediaList(pictures);
  const ids = () => list.items.map(({ plain }) => plain.id).join("");
  // Both removals note index 0, since `b` leads once `a` is gone. Undoing `a` first would
  // therefore give `bac`.
  const removals = pictures.slice(0, 2).map((picture) => list.remove(picture));
  expect(ids()).toBe("c");

  undo();
  // The item returns only when remove() resumes after its await.
  await removals[1];
  expect(ids()).toBe("bc");
  undo();
  await removals[0];
  expect(ids()).toBe("abc");
  expect(CustomSnackBar.actionBar).toBe(undefined);
});
