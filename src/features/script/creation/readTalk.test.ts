/*
 * Sorts sample texts by what readTalk makes of them: a kind of talk if they order nothing,
 * undefined if they may be an order. The tables run against one script that has begun, since its
 * title and names are blanked out before any sign is looked for. The last tests cover
 * withoutCourtesy, which cuts clauses by the same reading, and a script that is still empty.
 */
import { expect, it } from "vitest";
import { CharacterModel } from "../../../api/scripts/CharacterModel";
import { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import { ScriptModel } from "../../../api/scripts/ScriptModel";
import { readTalk, withoutCourtesy } from "./readTalk";

const BLANK = new ScriptModel();
/**
 * Three episodes matter to withoutCourtesy, which returns the text whole for a script without
 * episodes.
 */
const BEGUN = new ScriptModel({
  title: "旧信",
  characters: ["林夏", "周屿"].map((name) => new CharacterModel({ id: name, name })),
  episodes: [1, 2, 3].map((episodeNumber) => new EpisodeModel({ episodeNumber })),
});

it.each([
  ["thanks", ["谢谢", "谢谢你！", "挺好的，谢谢", "辛苦啦", "好的 谢谢"]],
  [
    "praise",
    [
      "不错，就这样",
      "写得真好",
      "第一集写得很好",
      "太棒了！！",
      "结局我很喜欢",
      "👍",
      "好的好的",
      "嗯嗯",
      "写得真棒👍",
      "没问题",
      "林夏这个角色不错",
      "哈哈哈笑死我了",
      "这几集都挺有意思",
    ],
  ],
  [
    "wait",
    [
      "先别写，我想想",
      "等一下，我再想想",
      "第3集不要动",
      "不要重写第2集",
      "先不改了",
      "停",
      "算了",
      "别改台词",
      "我再看看",
      "等等，先别生成",
      "算了还是不改了",
      "第2集不写了",
      "第1集我挺喜欢的，别动它",
      "你先别急着写，我们聊聊人物",
      "第2集我还没想好",
    ],
  ],
  [
    "question",
    [
      "写完了吗",
      "都写完了吗",
      "这个故事一共几集",
      "你觉得结局怎么样",
      "林夏为什么要离开？",
      "第2集讲了什么",
      "谁是凶手",
      "还有哪几集没写",
      "写到第几集了",
      "他们最后在一起了吗",
      "有几个角色？",
      "第二集写好了没有",
      "第3集咋还没写呢",
      "你写一集要多久",
      "第2集第一场到底在讲啥",
      "第二集是不是该写林夏了",
      "重写第2集会不会丢掉图片",
      "你更喜欢哪一集",
    ],
  ],
  ["greeting", ["你好", "您好！", "在吗"]],
])("takes for %s what orders nothing", (talk, texts) =>
  expect(texts.map((text) => [text, readTalk(text, BEGUN)])).toEqual(
    texts.map((text) => [text, talk]),
  ),
);

// Many of these hold a sign of talk plus a word that belongs to neither SIGNS nor AROUND, and one
// such clause makes the whole text undefined.
it.each([
  "林夏删了吧没什么用",
  "不要林夏了",
  "林夏好可爱，多给她几场戏",
  "第2集别让林夏发烧了",
  "旁白全部不要了",
  "不要太狗血",
  "别写死林夏",
  "不要写旁白",
  "太短了，写成十集",
  "秦墨太坏了，给他加点苦衷",
  "台词太书面了",
  "能把第2集改短吗",
  "林夏和周屿能不能有点感情戏",
  "可以写第2集了吗",
  "第2集加一场在医院的戏怎么样",
  "结局能不能悲伤一点？",
  "感人的故事",
  "好的结局",
  "好的，继续",
  "谢谢，接着写第2集",
  "第一集写得很好，接着写第二集",
  "林夏喜欢周屿",
  "林夏在雨里等人",
  "唐豆的台词删掉几句",
  "讲一个什么都不怕的女孩",
  "再写几集吧",
  "写完",
  "都写了吧",
  "第2集",
  "结局不好",
  "不好看",
  "不喜欢这个结局",
  "帮我想想结局",
  "等周屿回来，两个人和好",
])("leaves “%s” for an order", (text) => expect(readTalk(text, BEGUN)).toBeUndefined());

it("leaves thanks and praise out of an order", () => {
  // The order names an episode itself, so the praise for the first one can go without changing
  // what the order is about.
  expect(withoutCourtesy("第一集写得很好，接着写第二集，谢谢！", BEGUN)).toBe("接着写第二集");
  expect(withoutCourtesy("第1集很棒，继续", BEGUN)).toBe("继续");
  // The first clause reads as "wait", which is no courtesy, so it stays as a limit to the order.
  expect(withoutCourtesy("第1集不要动，把第3集重写", BEGUN)).toBe("第1集不要动，把第3集重写");
  // Here the order names no episode, and the praise may be what tells whose ending is meant.
  expect(withoutCourtesy("第1集不错，结尾再暖一点", BEGUN)).toBe("第1集不错，结尾再暖一点");
});

it("takes a question for an idea before there is a script, unless it is put to the assistant", () => {
  expect(readTalk("谁偷了月亮？", BLANK)).toBeUndefined();
  expect(readTalk("你会写什么？", BLANK)).toBe("question");
  expect(readTalk("谢谢", BLANK)).toBe("thanks");
});
