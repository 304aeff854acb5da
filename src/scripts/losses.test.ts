import { expect, it } from "vitest";
import { CharacterModel } from "../api/scripts/CharacterModel";
import { DialogueModel } from "../api/scripts/DialogueModel";
import { EpisodeModel } from "../api/scripts/EpisodeModel";
import { SceneModel } from "../api/scripts/SceneModel";
import { ScriptModel } from "../api/scripts/ScriptModel";
import { ShotModel } from "../api/scripts/ShotModel";
import { changePart } from "./changePart";
import { markByHand, shotId } from "./handwriting";
import { describeLosses, lossesBetween } from "./losses";

const lin = new CharacterModel({ id: "lin", name: "林夏" });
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
const script = markByHand(markByHand(whole, "line", "content"), shotId(scene, shot), "imagePrompt");

const change = (id: string, changes: object) => changePart(script, id, changes);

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
    "1 个场景、1 处您亲手写的文字",
  ],
  ["another line", change("line", { content: "猫呢？" }), "1 处您亲手写的文字"],
  [
    "new pictures",
    change("scene", { shots: [shot.copyWith({ generatedImages: ["b.jpg"] })] }),
    "1 张图片",
  ],
  ["new shots", change("scene", { shots: [] }), "1 个镜头、2 张图片、1 段视频、1 处您亲手写的文字"],
  [
    "no episodes",
    script.copyWith({ episodes: [] }),
    "1 份大纲、1 个场景、1 个镜头、2 张图片、1 段视频、1 部成片、2 处您亲手写的文字",
  ],
])("names what a script loses by %s", (_, next, losses) =>
  expect(describeLosses(lossesBetween(script, next))).toBe(losses),
);
