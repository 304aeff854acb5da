import { expect, it } from "vitest";
import { isChangeWish } from "./isChangeWish";

it.each([
  ["第1集", false],
  ["帮我细化第二集", false],
  ["继续写下一集吧", false],
  ["全部一起写", false],
  ["重写第2集，紧张一点", false],
  ["第1集里江晚再坚强一点", true],
  ["最后一集的结尾再温暖一点", true],
  ["所有台词都口语一些", true],
])("tells whether “%s” is about what is there", (text, isChange) =>
  expect(isChangeWish(text)).toBe(isChange),
);
