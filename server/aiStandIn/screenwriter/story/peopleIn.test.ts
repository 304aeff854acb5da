/*
 * Checks who is found in an idea, in what order, and where wished names go.
 */
import { expect, it } from "vitest";
import { peopleIn } from "./peopleIn";

/**
 * Writes name, part, traits and gender with spaces between. An empty part leaves its space, hence
 * the two in "林晓  爱哭 女".
 */
const told = (idea: string, names?: readonly string[]) =>
  peopleIn(idea, names)
    .map(({ name, part, told: traits, gender }) => [name, part, ...traits, gender].join(" ").trim())
    .join("，");

it.each([
  ["我奶奶八十岁了想学游泳", "奶奶 奶奶 八十岁 女"],
  ["有个机器人保姆，照顾一个老头，老头一直嫌弃它", "机器人保姆 机器人保姆，老头 老头 男"],
  ["两个女生在大学认识，后来成了最好的朋友", "女生 女，女生 女"],
  ["姐弟俩找爸爸。姐姐叫小雨，十二岁，弟弟叫石头", "小雨 姐姐 十二岁 女，石头 弟弟 男"],
  ["男主是转学生，女主叫林晓，爱哭", "转学生 男，林晓  爱哭 女"],
  ["一个女孩给去世的爸爸写信", "女孩 女"],
  ["女生宿舍闹鬼", ""],
  ["我爷爷奶奶结婚六十年了", "爷爷 爷爷 男，奶奶 奶奶 女"],
  ["一个快递员和住在楼上的老先生", "快递员，老先生 男"],
  ["她老公出轨了，她带着孩子离开", "女，老公 男"],
  ["一个关于戏子和军阀的故事", "戏子，军阀 男"],
])("finds those on stage in “%s”", (idea, people) => {
  expect(told(idea)).toBe(people);
});

// An empty wished name still holds its place, so "陈默" stays second.
it("gives names to the people whom the idea calls so, and the rest to people without one", () => {
  expect(told("小区里少了一只猫，保安老王去查", ["老王"])).toBe("老王 保安");
  expect(told("两个高中生寻找月亮", ["林夏", "陈默"])).toBe("林夏 高中生，陈默 高中生");
  expect(told("", ["", "陈默"])).toBe("，陈默");
});
