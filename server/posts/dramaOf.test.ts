/*
 * Gives `dramaOf` a thousand titles that are costly to match, and expects only the episode itself
 * back.
 */
import { expect, it } from "vitest";
import { dramaOf } from "./dramaOf";
import type { Post } from "./Post";
import type { Posts } from "./Posts";

it("goes through hundreds of titles at once, however they are made", () => {
  const episode = { id: "7", title: "渡口 第1集" } as Post;
  // None begins with 渡口, so `startsWith` drops them before the pattern runs.
  const others = Array.from({ length: 1000 }, () => ({ title: `好${"\u0301".repeat(2000)}` }));
  const posts = { titles: () => [...others, episode] } as unknown as Posts;
  expect(dramaOf(episode, posts, { visitorId: undefined })).toEqual(["7"]);
});
