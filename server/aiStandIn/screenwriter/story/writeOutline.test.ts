/*
 * Checks how an idea's wording reaches the outline: where its ending is told, who gets which part,
 * and which words `readWish` takes for names. The last row of names expects none, though "许多" and
 * "程序员" begin with surnames.
 */
import { expect, it } from "vitest";
import { readWish } from "./readWish";
import { writeOutline } from "./writeOutline";

/**
 * Maps each role to the name and the first sentence of the description, such as "奶奶：八十岁", so that
 * a test can compare both at once.
 */
const rolesIn = (idea: string) =>
  Object.fromEntries(
    writeOutline(idea).characters.map(({ role, name, description }) => [
      role,
      `${name}：${description.split("。")[0]}`,
    ]),
  );

it("tells the end of an idea at the end, and calls its heroes by their names", () => {
  const { overview, characters, episodes } = writeOutline("男主是校长，组了个乐队，最后上了春晚");
  const [{ name } = { name: "" }] = characters;
  expect(overview).toMatch(`${name}是校长，组了个乐队，最后上了春晚。\n`);
  expect(episodes[0]!.summary).toMatch(`${name}是校长，组了个乐队。`);
  expect(episodes.at(-1)!.summary).toMatch(/最后上了春晚。$/);
});

it("gives the parts to those of whom the idea tells", () => {
  expect(rolesIn("我奶奶八十岁了，捡到一只叫豆包的小狗")).toMatchObject({
    主角: "奶奶：八十岁",
    搭档: "豆包：小狗",
  });
  expect(rolesIn("她老公出轨了，她要报仇")).toMatchObject({
    对手: expect.stringMatching(/：老公$/),
  });
});

it.each([
  ["修表匠陆平安收到一只停了十年的怀表", ["陆平安"]],
  ["实习生何苗第一天上班就得罪了老板", ["何苗"]],
  ["女学霸许诺和江川成了同桌", ["许诺", "江川"]],
  ["退休老太太王桂花迷上了直播带货", ["王桂花"]],
  ["苏禾进宫，发现了皇后的秘密", ["苏禾"]],
  ["医生许多年后回到老家，程序员周末去爬山", []],
])("calls people as “%s” does", (idea, names) => expect(readWish(idea).names).toEqual(names));
