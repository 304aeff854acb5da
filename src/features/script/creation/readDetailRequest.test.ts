/*
 * Checks how a message about episodes is read, given which episodes have scenes already. The first
 * table runs `readDetailRequest` on a sentence and one of three fixed sets of episodes, and
 * compares the whole result; the second asks `asksForScenes` only for yes or no. The same sentence
 * can mean different things for different sets: "再写一集" is a change where all three episodes are
 * written, but asks for episode 2 where only the first is.
 */
import { expect, it } from "vitest";
import { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import { SceneModel } from "../../../api/scripts/SceneModel";
import { asksForScenes } from "./episodeRequest";
import { readDetailRequest } from "./readDetailRequest";

/**
 * The tests rely on a single default scene being enough for an episode to count as written.
 */
const episode = (episodeNumber: number, isWritten: boolean) =>
  new EpisodeModel({ episodeNumber, scenes: isWritten ? [new SceneModel()] : [] });
/**
 * In each set the index is one less than the number, so `WRITTEN[0]` is episode 1.
 */
const WRITTEN = [1, 2, 3].map((number) => episode(number, true));
/**
 * Here the next episode to write is 2, and `BEGUN.slice(1)` is everything without scenes.
 */
const BEGUN = [episode(1, true), episode(2, false), episode(3, false)];
const OUTLINED = [1, 2, 3].map((number) => episode(number, false));

/**
 * The wish is the message after words like "下一集" have become numbers, so it can differ from what
 * was typed: "下一集别让江晚发烧了" comes back with "第2集".
 */
const change = (wish: string) => ({ kind: "change", wish });

// `toEqual` ignores properties that are undefined, so a row may leave out `wish`, `sought` or
// `episodes` where none is expected. The close pairs matter most. With three outlined episodes,
// "后两集" counts from the end, 3 - 2 + 1 = 2, and gives episodes 2 and 3, while "后面两集" counts from
// the next one and gives 1 and 2. "写前两集" with episode 1 written becomes "第1到2集", of which only
// episode 2 still lacks scenes, so the list has one entry. "第9集" falls back to episode 2 and keeps
// 9 in `sought`.
it.each([
  ["第1集", WRITTEN, { kind: "rewrite", episode: WRITTEN[0] }],
  [
    "重写第2集，紧张一点",
    WRITTEN,
    { kind: "rewrite", episode: WRITTEN[1], wish: "第2集，紧张一点" },
  ],
  ["第二集写得不行，重来一遍", WRITTEN, { kind: "rewrite", episode: WRITTEN[1] }],
  ["第3集重新来一版", WRITTEN, { kind: "rewrite", episode: WRITTEN[2] }],
  ["除了第2集都重写", WRITTEN, { kind: "unclear" }],
  ["除了第1集，其他都重写", WRITTEN, { kind: "unclear" }],
  ["第1集不要动，把第3集重写", WRITTEN, { kind: "unclear" }],
  ["不要重写第2集", WRITTEN, { kind: "unclear" }],
  ["重写第2集，结尾不要改", WRITTEN, { kind: "unclear" }],
  ["重写第1集，再重写第2集", WRITTEN, { kind: "unclear" }],
  ["重写第1集和第3集", WRITTEN, change("重写第1集和第3集")],
  ["重写", BEGUN, { kind: "unclear" }],
  [
    "第1集太平淡了，重写，加点冲突",
    WRITTEN,
    { kind: "rewrite", episode: WRITTEN[0], wish: "第1集，加点冲突" },
  ],
  ["全部重写", WRITTEN, { kind: "unclear" }],
  [
    "重写第2集，不要太紧张",
    WRITTEN,
    { kind: "rewrite", episode: WRITTEN[1], wish: "第2集，不要太紧张" },
  ],
  [
    "第三集重新写，最后秦墨逃走了",
    WRITTEN,
    { kind: "rewrite", episode: WRITTEN[2], wish: "第三集，最后秦墨逃走了" },
  ],
  [
    "第1集重写，周屿说：“走吧！别回头。”",
    WRITTEN,
    { kind: "rewrite", episode: WRITTEN[0], wish: "第1集，周屿说：“走吧！别回头。”" },
  ],
  [
    "用轻松的语气重写第2集",
    WRITTEN,
    { kind: "rewrite", episode: WRITTEN[1], wish: "第2集，用轻松的语气" },
  ],
  [
    "重写第2集，要有求婚的一场",
    WRITTEN,
    { kind: "rewrite", episode: WRITTEN[1], wish: "第2集，要有求婚的一场" },
  ],
  ["写第1集，要有求婚的一场", WRITTEN, change("第1集，要有求婚的一场")],
  ["重写第2集第3场", WRITTEN, change("重写第2集第3场")],
  ["重写第2集的结尾", WRITTEN, change("重写第2集的结尾")],
  ["只重写第1集第4场", WRITTEN, change("只重写第1集第4场")],
  ["第3集的对白重新写", WRITTEN, change("第3集的对白重新写")],
  ["第1集最后一场不好，重写", WRITTEN, change("第1集最后一场不好，重写")],
  ["重写第1集，保留旁白", WRITTEN, { kind: "unclear" }],
  ["写第4集，讲他们去海边", WRITTEN, change("写第4集，讲他们去海边")],
  ["把第2集最后一场重写", WRITTEN, change("把第2集最后一场重写")],
  ["第1集和第3集都加点甜蜜", WRITTEN, change("第1集和第3集都加点甜蜜")],
  ["第1集里江晚再坚强一点", BEGUN, change("第1集里江晚再坚强一点")],
  ["最后一集的结尾再温暖一点", WRITTEN, change("最后一集的结尾再温暖一点")],
  ["所有台词都口语一些", BEGUN, change("所有台词都口语一些")],
  ["把第2集的标题改成《回信》", BEGUN, change("把第2集的标题改成《回信》")],
  ["再写一集", WRITTEN, change("再写一集")],
  ["再写一集", BEGUN, { kind: "missing", episode: BEGUN[1] }],
  ["帮我细化第三集", BEGUN, { kind: "missing", episode: BEGUN[2] }],
  [
    "写第2集，要有求婚的一场",
    BEGUN,
    { kind: "missing", episode: BEGUN[1], wish: "第2集，要有求婚的一场" },
  ],
  [
    "写第2集，接着第1集的结尾",
    BEGUN,
    { kind: "missing", episode: BEGUN[1], wish: "第2集，接着第1集的结尾" },
  ],
  [
    "第三集写一下，江晚要剪短头发",
    BEGUN,
    { kind: "missing", episode: BEGUN[2], wish: "第三集，江晚要剪短头发" },
  ],
  [
    "第2集加一场在医院的戏",
    BEGUN,
    { kind: "missing", episode: BEGUN[1], wish: "第2集加一场在医院的戏" },
  ],
  [
    "多一点对手戏",
    OUTLINED,
    { kind: "missing", episode: OUTLINED[0], wish: "第1集，多一点对手戏" },
  ],
  ["第9集", BEGUN, { kind: "missing", episode: BEGUN[1], sought: 9 }],
  ["继续写下一集吧", WRITTEN, { kind: "none" }],
  ["全部一起写", WRITTEN, { kind: "all" }],
  ["把剩下的都写完", BEGUN, { kind: "all" }],
  ["第1集到第3集都写了吧", OUTLINED, { kind: "all", episodes: OUTLINED }],
  ["先写两集", OUTLINED, { kind: "all", episodes: OUTLINED.slice(0, 2) }],
  ["写前两集", BEGUN, { kind: "all", episodes: [BEGUN[1]] }],
  ["直接写最后一集", OUTLINED, { kind: "missing", episode: OUTLINED[2] }],
  ["第二集先空着，写第三集", BEGUN, { kind: "missing", episode: BEGUN[2] }],
  ["第2集先别写，写第3集", BEGUN, { kind: "missing", episode: BEGUN[2] }],
  ["先写到第3集", BEGUN, { kind: "all", episodes: BEGUN.slice(1) }],
  ["能帮我把第三集写出来吗？", BEGUN, { kind: "missing", episode: BEGUN[2] }],
  ["今天下雨了", OUTLINED, { kind: "unclear" }],
  ["我有点累了", OUTLINED, { kind: "unclear" }],
  ["其余几集也写了吧", BEGUN, { kind: "all" }],
  ["把后两集写完", BEGUN, { kind: "all", episodes: BEGUN.slice(1) }],
  ["后两集写了", OUTLINED, { kind: "all", episodes: OUTLINED.slice(1) }],
  ["后面两集写了", OUTLINED, { kind: "all", episodes: OUTLINED.slice(0, 2) }],
  ["第2集先不写，其他都写", OUTLINED, { kind: "all", episodes: [OUTLINED[0], OUTLINED[2]] }],
  ["从第二集开始写", OUTLINED, { kind: "all", episodes: OUTLINED.slice(1) }],
  ["第2集不要了，直接写第3集", BEGUN, { kind: "missing", episode: BEGUN[2] }],
  ["第2集删掉", BEGUN, change("第2集删掉")],
  ["写第2集的标题", BEGUN, change("写第2集的标题")],
  ["下一集别让江晚发烧了", BEGUN, change("第2集别让江晚发烧了")],
  ["下一集要有打斗", BEGUN, { kind: "missing", episode: BEGUN[1], wish: "第2集要有打斗" }],
  ["每一集都写", BEGUN, { kind: "all" }],
  ["接下来写吧", BEGUN, { kind: "missing", episode: BEGUN[1] }],
  ["写第三集，好不好", BEGUN, { kind: "missing", episode: BEGUN[2] }],
  ["剩下的2集写一下", BEGUN, { kind: "all" }],
  ["都写完，甜一点", BEGUN, { kind: "all", wish: "第2集、第3集，甜一点" }],
])("understands “%s”", (text, episodes, request) =>
  expect(readDetailRequest(text, episodes)).toEqual(request),
);

// All rows are asked of `BEGUN`. Adding an episode or saying what happens in one doesn't count as
// having it written, so "再写一集" is false here although `readDetailRequest` reads it as a request
// for episode 2.
it.each([
  ["第一集重写一下", true],
  ["写第2集，要有求婚的一场", true],
  ["把剩下的都写完", true],
  ["再写一集", false],
  ["再写3集", false],
  ["加一集，第4集写林夏开店", false],
  ["第2集别让江晚发烧了", false],
  ["第3集讲他们吵架分手", false],
  ["加一场林夏写信的戏", false],
])("tells whether “%s” has episodes written", (text, asks) =>
  expect(asksForScenes(text, BEGUN)).toBe(asks),
);
