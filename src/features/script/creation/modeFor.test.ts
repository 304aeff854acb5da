import { expect, it } from "vitest";
import { CharacterModel } from "../../../api/scripts/CharacterModel";
import { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import { ScriptModel } from "../../../api/scripts/ScriptModel";
import { modeFor } from "./modeFor";

const BEGUN = new ScriptModel({
  characters: [new CharacterModel({ name: "林夏" })],
  episodes: [1, 2].map((episodeNumber) => new EpisodeModel({ episodeNumber })),
});

it.each([
  ["overview", "写第1集", "detail"],
  ["overview", "可以开始写了", "detail"],
  ["overview", "故事搬到上海", "edit"],
  ["overview", "故事发生在上海，一个女孩开了花店", "overview"],
  ["overview", "重新开始写", "overview"],
  ["overview", "把林夏改成男的", "edit"],
  ["overview", "片名换成《海》", "edit"],
  ["overview", "结局要更感人", "edit"],
  ["overview", "都市爱情，主角叫陈小北", "overview"],
  ["overview", "太短了，写成十集", "overview"],
  ["overview", "写一部4集的喜剧", "overview"],
  ["overview", "改成8集", "overview"],
  ["overview", "换个故事，讲林夏去了火星", "overview"],
  ["edit", "第一集重写一下", "detail"],
  ["edit", "旁白都不要了", "edit"],
  ["detail", "把林夏改成男的", "detail"],
] as const)("does in the right way what is asked for in %s: “%s”", (chosen, text, mode) => {
  expect(modeFor(text, chosen, BEGUN)).toBe(mode);
  expect(modeFor(text, chosen, new ScriptModel())).toBe(chosen);
});
