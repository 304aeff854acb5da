import { expect, it } from "vitest";
import { episodeInText } from "./episodeInText";

it.each([
  ["细化第12集", 12],
  ["先写3集，再写第5集", 3],
  ["第二十一话多些对白", 21],
  ["第十集", 10],
  ["第两集", 2],
  ["第 2 集", 2],
  ["最后一集的结尾再温暖一点", undefined],
  ["再写一集", undefined],
  ["前三集", undefined],
  ["写得更好笑", undefined],
])("finds the episode in %s", (text, number) => expect(episodeInText(text)).toBe(number));
