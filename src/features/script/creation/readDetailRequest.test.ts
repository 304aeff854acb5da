import { expect, it } from "vitest";
import { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import { SceneModel } from "../../../api/scripts/SceneModel";
import { readDetailRequest } from "./readDetailRequest";

const episode = (episodeNumber: number, isWritten: boolean) =>
  new EpisodeModel({ episodeNumber, scenes: isWritten ? [new SceneModel()] : [] });
const WRITTEN = [1, 2, 3].map((number) => episode(number, true));
const BEGUN = [episode(1, true), episode(2, false), episode(3, false)];

it.each([
  ["第1集", WRITTEN, { kind: "rewrite", episode: WRITTEN[0] }],
  ["重写第2集，紧张一点", WRITTEN, { kind: "rewrite", episode: WRITTEN[1] }],
  ["第1集不要动，把第3集重写", WRITTEN, { kind: "unclear" }],
  ["第一集写得很好，接着写第二集", BEGUN, { kind: "unclear" }],
  ["除了第1集，其他都重写", WRITTEN, { kind: "unclear" }],
  ["不要重写第2集", WRITTEN, { kind: "unclear" }],
  ["重写第2集，不要太紧张", WRITTEN, { kind: "rewrite", episode: WRITTEN[1] }],
  ["重写第2集第3场", WRITTEN, { kind: "change" }],
  ["把第2集最后一场重写", WRITTEN, { kind: "change" }],
  ["第1集和第3集都加点甜蜜", WRITTEN, { kind: "change" }],
  ["第1集里江晚再坚强一点", BEGUN, { kind: "change" }],
  ["最后一集的结尾再温暖一点", WRITTEN, { kind: "change" }],
  ["所有台词都口语一些", WRITTEN, { kind: "change" }],
  ["再写一集", BEGUN, { kind: "missing", episode: BEGUN[1] }],
  ["帮我细化第三集", BEGUN, { kind: "missing", episode: BEGUN[2] }],
  ["第9集", BEGUN, { kind: "missing", episode: BEGUN[1], sought: 9 }],
  ["继续写下一集吧", WRITTEN, { kind: "none" }],
  ["全部一起写", WRITTEN, { kind: "all" }],
])("understands “%s”", (text, episodes, request) =>
  expect(readDetailRequest(text, episodes)).toEqual(request),
);
