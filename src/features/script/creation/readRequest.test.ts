/*
 * Checks what `readRequest` makes of a chat message, which depends on the words, the mode and how
 * many episodes have scenes. The first table holds messages that must mean the same in all three
 * modes, the second those tied to one mode, often because another mode reads them differently. Two
 * more tests cover a script without episodes and a long repetitive message. A new sentence belongs
 * in the first table only if the mode has no say in it.
 */
import { expect, it } from "vitest";
import { CharacterModel } from "../../../api/scripts/CharacterModel";
import { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import { SceneModel } from "../../../api/scripts/SceneModel";
import { ScriptModel } from "../../../api/scripts/ScriptModel";
import type { ScriptCreationMode } from "./assistantTexts";
import { readRequest } from "./readRequest";

/**
 * The first `count` of three episodes get a scene. Title and name matter too: a clause that
 * changes "《旧信》" or "林夏" is taken to concern all episodes, so its wish goes without an episode
 * number.
 */
const written = (count: number) =>
  new ScriptModel({
    title: "旧信",
    characters: [new CharacterModel({ name: "林夏" })],
    episodes: [1, 2, 3].map(
      (number) =>
        new EpisodeModel({
          id: `${number}`,
          episodeNumber: number,
          scenes: number <= count ? [new SceneModel()] : [],
        }),
    ),
  });
const [OUTLINED, BEGUN, WRITTEN] = [written(0), written(1), written(3)];

/**
 * Each character of `ids` is one episode id, so "23" means episodes 2 and 3. This works only while
 * ids have a single digit.
 */
const scenes = (ids: string, about: object = {}) => ({
  mode: "detail",
  episodeIds: ids.split(""),
  ...about,
});
const anew = { isAnew: true };
const change = { mode: "edit" };
const newOutline = { mode: "overview" };
const talk = { mode: "edit", isTalk: true };
/**
 * Compares only a fragment, so the rest of an answer can be reworded without touching the tests.
 */
const answer = (words: string) => ({ answer: expect.stringContaining(words) });
/**
 * The reply to a message that holds nothing but courtesies or a wish to wait.
 */
const kept = answer("保持现在这样");

const MODES: readonly ScriptCreationMode[] = ["overview", "detail", "edit"];

// Some results come about in steps. In "第2集先不写，其他都写" the first clause spares episode 2, and "都"
// then takes all that is left, 1 and 3. In the row with "《雨夜》" the title and genre changes move to
// the front of the wish, and "第2集" is put before the plot clause, which would otherwise name no
// episode. "写第9集" yields episode 2 with `sought` 9 while scenes are missing, but an answer once
// all are written.
it.each([
  ["继续", BEGUN, scenes("2")],
  ["好的，继续", OUTLINED, scenes("1")],
  ["下一集", BEGUN, scenes("2")],
  ["可以开始写了", OUTLINED, scenes("1")],
  ["开写吧", OUTLINED, scenes("1")],
  ["就按这个一口气写完", OUTLINED, scenes("123")],
  ["我看了大纲，先出第一集试试水", OUTLINED, scenes("1")],
  ["第三集让他们吵一架，写出来吧", OUTLINED, scenes("3", { wish: "第三集让他们吵一架" })],
  ["下一集甜一点", BEGUN, scenes("2", { wish: "第2集，甜一点" })],
  ["接着写第1集和第2集，第3集我还没想好，先放一放", OUTLINED, scenes("12")],
  ["今天就到这里，谢谢你，我很满意", BEGUN, kept],
  ["剩下几集都写了吧", BEGUN, scenes("23")],
  ["大纲没问题，写第一集吧", OUTLINED, scenes("1")],
  ["第一集写得很好，接着写第二集，谢谢！", BEGUN, scenes("2")],
  ["写第三集，好不好", BEGUN, scenes("3")],
  ["能帮我把第三集写出来吗？", BEGUN, scenes("3")],
  ["第1集到第3集都写了吧", OUTLINED, scenes("123")],
  ["先写两集看看", OUTLINED, scenes("12")],
  ["把后两集写完", OUTLINED, scenes("23")],
  ["从第二集开始写", OUTLINED, scenes("23")],
  ["先写到第2集", OUTLINED, scenes("12")],
  ["第2集先不写，其他都写", OUTLINED, scenes("13")],
  ["第二集先空着，写第三集", BEGUN, scenes("3")],
  ["第三集留给我自己写，其他的你来写", OUTLINED, scenes("12")],
  ["第三集我还没想好 其他的都写了吧", OUTLINED, scenes("12")],
  ["除了第2集都写了吧", OUTLINED, scenes("13")],
  ["第一集最好，请接着把剩下的写完", BEGUN, scenes("23")],
  ["第一集写完了吗？继续", BEGUN, scenes("2")],
  ["从第二集写到最后一集", OUTLINED, scenes("23")],
  ["直接写最后一集", OUTLINED, scenes("3")],
  ["写第二集，其他的先不写", OUTLINED, scenes("2")],
  ["前面都很好，我妈也喜欢，请继续", BEGUN, scenes("2")],
  ["不错 继续", BEGUN, scenes("2")],
  ["写第9集", BEGUN, scenes("2", { sought: 9 })],
  ["写第9集", WRITTEN, answer("未找到第 9 集")],
  ["继续写吧", WRITTEN, answer("每一集都已有场景")],
  ["全部生成", WRITTEN, answer("所有剧集都已有场景，无需批量生成")],
  ["重写第2集", WRITTEN, scenes("2", anew)],
  ["写第2集，要有求婚的一场", BEGUN, scenes("2", { wish: "第2集，要有求婚的一场" })],
  [
    "写第2集，周屿说：“走吧！别回头。”",
    BEGUN,
    scenes("2", { wish: "第2集，周屿说：“走吧！别回头。”" }),
  ],
  [
    "写第2集，顺便把林夏的年龄改成三十岁",
    BEGUN,
    scenes("2", { wish: "顺便把林夏的年龄改成三十岁" }),
  ],
  [
    "写第2集，林夏的身份曝光，把《旧信》改成《雨夜》，类型改成喜剧",
    BEGUN,
    scenes("2", { wish: "把《旧信》改成《雨夜》，类型改成喜剧，第2集，林夏的身份曝光" }),
  ],
  ["都写完，甜一点", BEGUN, scenes("23", { wish: "第2集、第3集，甜一点" })],
  ["重写第2集，紧张一点", WRITTEN, change],
  ["重写第1集和第3集", WRITTEN, change],
  ["写第4集，讲他们去海边", WRITTEN, change],
  ["再写一集", WRITTEN, change],
  ["谢谢", BEGUN, kept],
  ["挺好的 👍", BEGUN, kept],
  ["先别写，我想想", BEGUN, kept],
  ["第3集不要动", BEGUN, kept],
  ["今天先写到这儿，明天接着写", BEGUN, kept],
  ["等我想好了再写第一集", OUTLINED, kept],
  ["第二集先放一放，写第三集", BEGUN, scenes("3")],
  ["写完了吗", BEGUN, answer("第 2、3 集还没有场景")],
  ["这个故事一共几集", BEGUN, answer("一共 3 集")],
  ["撤回吧", WRITTEN, { undoes: true }],
  ["撤销刚才的修改", WRITTEN, { undoes: true }],
  ["恢复", WRITTEN, { undoes: false }],
])("understands “%s” in every mode", (text, script, request) => {
  for (const mode of MODES) expect(readRequest(text, mode, script)).toEqual(request);
});

// "再写一集" shows why the mode counts: with episodes 2 and 3 unwritten, "detail" takes it for episode
// 2 and "edit" for an additional episode. A bare "第2集" becomes an edit even in "overview", since a
// name alone is no idea for an outline. `as const` keeps the modes as literal types, which the
// `mode` parameter needs.
it.each([
  ["overview", "小满这个角色很好，写成8集吧", OUTLINED, newOutline],
  ["overview", "太短了，写成十集", OUTLINED, newOutline],
  ["overview", "重写", BEGUN, newOutline],
  ["overview", "全部重写", BEGUN, newOutline],
  ["overview", "换个故事，讲一个外卖员捡到会说话的猫", BEGUN, newOutline],
  ["overview", "讲一个什么都不怕的女孩", BEGUN, newOutline],
  ["overview", "都市爱情，主角叫陈小北", BEGUN, newOutline],
  ["overview", "把林夏改成男的", BEGUN, newOutline],
  ["overview", "第1集的结尾要更感人", BEGUN, newOutline],
  ["overview", "太感人了", BEGUN, talk],
  ["overview", "外婆改名叫许玉筝", OUTLINED, newOutline],
  ["overview", "外婆叫什么名字？", OUTLINED, talk],
  ["overview", "你觉得结局怎么样", BEGUN, talk],
  ["overview", "短剧一集一般多长呀？", OUTLINED, talk],
  ["overview", "林夏为什么要离开？", BEGUN, talk],
  ["detail", "第三集的对白重写一下", WRITTEN, change],
  ["detail", "林夏在哪几集有戏", WRITTEN, talk],
  ["edit", "推倒重来", WRITTEN, newOutline],
  ["edit", "重写大纲", WRITTEN, newOutline],
  ["overview", "写四集就行", OUTLINED, newOutline],
  ["overview", "3集就够了", OUTLINED, newOutline],
  ["edit", "大纲不太行，重新写一版吧", WRITTEN, newOutline],
  ["edit", "不写三集了，写七集", BEGUN, change],
  ["detail", "第一集给我看看", BEGUN, change],
  ["detail", "再来一集", BEGUN, scenes("2")],
  ["detail", "用轻松的语气写第2集", BEGUN, scenes("2", { wish: "第2集，用轻松的语气" })],
  ["detail", "写第2集的标题", BEGUN, change],
  ["detail", "再写一集", BEGUN, scenes("2")],
  ["edit", "再写一集", BEGUN, change],
  ["edit", "第2集，主角发烧", BEGUN, change],
  ["edit", "旁白都不要了", BEGUN, change],
  ["edit", "第2集", WRITTEN, change],
  ["overview", "第2集", BEGUN, change],
  ["edit", "撤销第2集的修改", WRITTEN, change],
] as const)("understands in %s “%s”", (mode, text, script, request) =>
  expect(readRequest(text, mode, script)).toEqual(request),
);

it("takes the first message for the idea of a new script, whatever it sounds like", () => {
  const blank = new ScriptModel();
  // With episodes present, "谁" would mark this as a remark. The check for an empty script comes
  // first.
  expect(readRequest("谁偷了月亮？", "overview", blank)).toEqual({ mode: "overview" });
  // Courtesies are sorted out even earlier, so a greeting doesn't start an outline.
  expect(readRequest("你好", "overview", blank)).toEqual(answer("说说您的故事"));
  for (const mode of ["detail", "edit"] as const)
    expect(readRequest("写第1集", mode, blank)).toEqual(answer("请先创建剧本"));
});

it("reads a very long row of thanks without delay", () => {
  // "你好" can be matched as one word or as two, so a single pattern over the whole clause could try
  // 2^28 splits, about 268 million, before "林夏" makes it fail. Removing the words one by one
  // avoids that. "林夏" also keeps the message from counting as mere courtesy.
  const text = `${"谢谢".repeat(28)}，${"你好".repeat(28)}林夏`;
  expect(readRequest(text, "edit", BEGUN)).toEqual(change);
});
