import { expect, it } from "vitest";
import { episodesInText } from "./episodesInText";

it.each([
  ["细化第12集", [12]],
  ["先写3集，再写第5集", [3, 5]],
  ["第二十一话多些对白", [21]],
  ["第十集", [10]],
  ["第两集", [2]],
  ["第 2 集第3场，像第2集", [2]],
  ["重写第2、3集", [2, 3]],
  ["第2集到第4集", [2, 3, 4]],
  ["写第一到三集", [1, 2, 3]],
  ["从第2集写到第4集", [2, 3, 4]],
  ["第9到第十二集，第二集", [9, 10, 11, 12, 2]],
  ["最后一集的结尾再温暖一点", []],
  ["再写一集", []],
  ["前三集", []],
  ["写得更好笑", []],
])("finds the episodes in %s", (text, numbers) => expect(episodesInText(text)).toEqual(numbers));
