/*
 * Chooses one list twice and checks which page it holds afterwards. With a network the second
 * choice fetches again, without one the first page stays.
 */
import { expect, it, vi } from "vitest";
import type { Post } from "../Post";
import { CircleList } from "./CircleList";
import type { CirclePlayer } from "./CirclePlayer";

vi.stubGlobal("window", new EventTarget());

it.each([
  ["begins anew", true, "second"],
  ["keeps what it has without a network", false, "first"],
])("%s when it is chosen again", async (_, onLine, expected) => {
  vi.stubGlobal("navigator", { onLine });
  const answers = ["first", "second"].map((id) => ({ items: [{ id } as Post], hasMore: false }));
  // Hands out the next answer per call, so the id in the list tells which fetch filled it.
  const fetchPage = vi.fn(async () => answers.shift()!);
  const list = new CircleList(fetchPage, { position: "" }, {} as CirclePlayer);
  await list.choose();
  await list.choose();
  expect(list.posts.items).toEqual([{ id: expected }]);
});
