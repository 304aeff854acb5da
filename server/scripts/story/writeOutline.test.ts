/*
 * Checks whole outlines made from one-line ideas: where the parts of an idea are told, and who
 * gets which role.
 */
import { expect, it } from "vitest";
import { writeOutline } from "./writeOutline";

/**
 * Maps each role to its name and the first sentence of its description, as in "豆包：小狗". If two
 * characters shared a role, the later one would stand.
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
  // Only the description is fixed here; the opponent's name is left open.
  expect(rolesIn("她老公出轨了，她要报仇")).toMatchObject({
    对手: expect.stringMatching(/：老公$/),
  });
});
