/*
 * Checks which losses are counted when one script becomes another, and how they are put into
 * words. The first table changes parts of one small script that has a film, pictures, a clip and a
 * handwritten prompt. The later tests use scripts with nothing but an outline, where a loss
 * depends on how many episodes are still told. Each case runs `lossesBetween` and compares the
 * text from `describeLosses`, so an empty text means that nobody has to be asked.
 */
import { expect, it } from "vitest";
import { CharacterModel } from "../api/scripts/CharacterModel";
import { DialogueModel } from "../api/scripts/DialogueModel";
import { EpisodeModel } from "../api/scripts/EpisodeModel";
import { SceneModel } from "../api/scripts/SceneModel";
import { ScriptModel } from "../api/scripts/ScriptModel";
import { ShotModel } from "../api/scripts/ShotModel";
import { changePart } from "./changePart";
import { markPrompt } from "./promptsByHand";
import { describeLosses, lossesBetween, namesOf } from "./losses";

const lin = new CharacterModel({ id: "lin", name: "林夏" });
/**
 * The selected picture is also among the generated ones. Belongings are kept by address, so this
 * shot has two pictures, not three.
 */
const shot = new ShotModel({
  shotNumber: 1,
  description: "林夏推开阁楼的门，尘土落下来。",
  imagePrompt: "窗外有一只白猫",
  generatedImages: ["a.jpg", "b.jpg"],
  selectedImageUrl: "b.jpg",
  generatedVideoUrl: "a.mp4",
});
const line = new DialogueModel({ id: "line", content: "这封信是二十年前寄出的。" });
const scene = new SceneModel({
  id: "scene",
  description: "雨夜，林夏在阁楼里找到一只旧皮箱。",
  dialogues: [line],
  shots: [shot],
});
const episode = new EpisodeModel({
  id: "episode",
  description: "林夏收到一封旧信。",
  scenes: [scene],
  finalVideoUrl: "film.mp4",
});
const whole = new ScriptModel({ id: "script", characters: [lin], episodes: [episode] });
/**
 * Without this mark, the shot's prompt would count only as part of the shot's text, and no row
 * could report a handwritten prompt.
 */
const script = markPrompt(whole, scene, shot);

const change = (id: string, changes: object) => changePart(script, id, changes);

// A scene's text is its description together with its lines. That is why another line alone loses
// nothing, while another description without the old line loses the scene. Without the shots, the
// mark in the settings matches no shot any more, so the prompt is lost too.
it.each([
  ["nothing", change("scene", { location: "阁楼" }), ""],
  [
    "a new name",
    change("scene", { description: "雨夜，苏晴在阁楼里找到一只旧皮箱。", shots: [shot] }),
    "",
  ],
  [
    "another text in its place",
    change("scene", { description: "清晨，两只猫在晒太阳。", dialogues: [] }),
    "1 个场景",
  ],
  ["another line", change("line", { content: "猫呢？" }), ""],
  [
    "new pictures",
    change("scene", { shots: [shot.copyWith({ generatedImages: ["b.jpg"] })] }),
    "1 张图片",
  ],
  [
    "new shots",
    change("scene", { shots: [] }),
    "1 个镜头、2 张图片、1 段视频、1 处您亲手写的提示词",
  ],
  [
    "no episodes",
    script.copyWith({ episodes: [] }),
    "1 集大纲、1 个场景、1 个镜头、2 张图片、1 段视频、1 部成片、1 处您亲手写的提示词",
  ],
])("names what a script loses by %s", (_, next, losses) =>
  expect(describeLosses(lossesBetween(script, next))).toBe(losses),
);

const TOLD = [
  "林夏在阁楼里找到一封二十年前的旧信，寄信人的名字被雨水泡花了。",
  "她去了信上的码头，看船的老人一听林夏的姓就关上了门。",
  "台风登岛，两个人被困在灯塔里，老人终于说出那一夜的事。",
  "林夏把信投回邮筒，第二天有人按响了门铃。",
];
const RETOLD = [
  "猫咪阿福决定自己开一家早餐店，第一位客人是只鸽子。",
  "包子卖光了，阿福跟对面的狗吵了一架。",
  "市长来吃早饭，咬到一颗纽扣。",
  "打烊以后，所有动物一起跳舞。",
];

/**
 * Ids come from the position, so episodes at the same place in two outlines count as the same
 * episode. An empty title stays empty; only a missing one becomes "来信".
 */
const withPlots = (plots: readonly string[], titles: readonly string[] = []) =>
  new ScriptModel({
    characters: [lin],
    episodes: plots.map(
      (description, index) =>
        new EpisodeModel({ id: `${index}`, title: titles[index] ?? "来信", description }),
    ),
  });

const story = withPlots(TOLD);
/**
 * The cast has to change along with the plots, since each script's names are taken out by its own
 * cast before the plots are compared.
 */
const renamed = withPlots(TOLD.map((plot) => plot.replace("林夏", "苏晴"))).copyWith({
  characters: [lin.copyWith({ name: "苏晴" })],
});
const NONE = ["", "", ""];
const titled = withPlots(NONE, ["旧信", "灯塔", "门铃"]);

// An outline is lost only if more episodes are lost than left: two of four is no loss, three of
// four is. A shortened plot such as "她去了信上的。" still counts as told, since 6 of its 7 pairs of
// signs occur in the old one. In the last row the fifth episode has no plot, but is counted
// because others that go have one.
it.each([
  ["gets another name for somebody", story, renamed, ""],
  ["gets another end", story, withPlots(TOLD.with(3, RETOLD[3]!)), ""],
  ["is cut short", story, withPlots(TOLD.map((plot) => `${plot.slice(0, 6)}。`)), ""],
  ["is told anew by half", story, withPlots([...TOLD.slice(0, 2), ...RETOLD.slice(2)]), ""],
  ["is told anew for the most part", story, withPlots(RETOLD.with(1, TOLD[1]!)), "3 集大纲"],
  ["moves behind a new beginning", story, withPlots([RETOLD[0]!, ...TOLD]), ""],
  ["gets its descriptions", titled, withPlots(RETOLD, ["旧信", "灯塔", "门铃"]), ""],
  [
    "had only titles, and gets others",
    titled,
    withPlots(NONE, ["包子", "市长", "舞会"]),
    "3 集大纲",
  ],
  ["was only begun", withPlots(NONE, ["第1集", "第2集", "第3集"]), withPlots(RETOLD), ""],
  ["was only an empty episode, and goes", withPlots([""], ["第1集"]), withPlots([]), ""],
  ["goes", withPlots([...TOLD, ""], ["", "", "", "", "第5集"]), withPlots([]), "5 集大纲"],
])("counts what is lost of an outline that %s", (_, former, next, losses) =>
  expect(describeLosses(lossesBetween(former, next))).toBe(losses),
);

it("asks again about an outline only for episodes that were added since", () => {
  // Agreed names hold the plot without character names, not the episode's id. So the four plots
  // stay agreed after the renaming, and of the five in `grown` only the added one is left to ask
  // about.
  const agreed = new Set(namesOf(lossesBetween(story, withPlots([]))));
  expect(lossesBetween(renamed, withPlots(RETOLD), agreed).size).toBe(0);
  const grown = withPlots([...TOLD, "灯塔又亮了。"]);
  expect(describeLosses(lossesBetween(grown, withPlots([]), agreed))).toBe("1 集大纲");
});
