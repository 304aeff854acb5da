import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { Post } from "../Post";
import { CircleList } from "./CircleList";
import type { CirclePlayer } from "./CirclePlayer";

vi.stubGlobal("window", new EventTarget());

beforeEach(() => void vi.useFakeTimers({ toFake: ["Date"] }));
afterEach(() => void vi.useRealTimers());

it.each([
  ["finds its posts again", 60_000, true, "first"],
  ["begins anew after a while", 600_000, true, "second"],
  ["keeps what it has without a network", 600_000, false, "first"],
])("%s when it is chosen again", async (_, awayMs, onLine, expected) => {
  vi.stubGlobal("navigator", { onLine });
  const answers = ["first", "second"].map((id) => ({ items: [{ id } as Post], hasMore: false }));
  const fetchPage = vi.fn(async () => answers.shift()!);
  const list = new CircleList(fetchPage, { position: "" }, {} as CirclePlayer);
  await list.choose();
  list.leave();
  vi.setSystemTime(Date.now() + awayMs);
  await list.choose();
  expect(list.posts.items).toEqual([{ id: expected }]);
});
