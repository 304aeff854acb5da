/*
 * Checks what `readWish` finds in requests from a bare greeting to one with title, names and
 * length; the last asks for 100 episodes and expects the cap of 24.
 */
import { expect, it } from "vitest";
import { readWish } from "./readWish";

const PLAIN = { title: undefined, episodeCount: 8, names: [] };

it.each([
  ["你好", { ...PLAIN, genre: "剧情", idea: /那场大火/ }],
  ["帮我写一个十二集的古风短剧", { ...PLAIN, genre: "历史", episodeCount: 12, idea: /那场大雪/ }],
  ["一个外卖员意外继承了古董店", { ...PLAIN, genre: "剧情", idea: /^外卖员意外继承了古董店——/ }],
  ["我想要一个关于时间旅行的故事", { ...PLAIN, genre: "科幻", idea: /关于“时间旅行”/ }],
  [
    "写《晴天》，讲述两个高中生寻找走失的月亮。女主叫林夏，男主叫陈默，共100集",
    {
      genre: "青春",
      title: "晴天",
      episodeCount: 24,
      names: ["林夏", "陈默"],
      idea: /^两个高中生寻找走失的月亮——/,
    },
  ],
])("finds the story in “%s”", (request, { idea, genre, ...wish }) => {
  // Genre and idea are taken out of the expected wish, as they need checks of their own: the idea
  // is matched by a pattern, not compared whole.
  const read = readWish(request);
  expect(read).toMatchObject(wish);
  expect(read.world.genre).toBe(genre);
  expect(read.idea).toMatch(idea);
});
