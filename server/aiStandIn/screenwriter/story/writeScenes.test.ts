/*
 * Runs `writeOutline` and `writeScenes` together, since the second must find its scenes in the
 * summaries of the first. One test covers each genre with 36 pairs of length and idea, and the
 * other rewrites a single episode several times.
 */
import { expect, it } from "vitest";
import { TALES } from "./tales";
import { writeOutline } from "./writeOutline";
import { writeScenes } from "./writeScenes";

const EPISODE_COUNTS = [1, 5, 8, 12, 13, 24];
const IDEAS = [
  "",
  "花店老板收到一封没有署名的信",
  "两家人合开了一家火锅店，天天吵架",
  "妈妈和女儿互换了身体",
  "小区里每天都少一只猫，保安去查",
  "新娘被退婚，回来报仇",
];

it.each(TALES.map(({ genre }) => genre))("tells all of a %s story once, in any length", (genre) => {
  const wishes = EPISODE_COUNTS.flatMap((count) => IDEAS.map((idea) => ({ count, idea })));
  for (const { count, idea } of wishes) {
    const { overview, characters, episodes } = writeOutline(`${genre}，${count}集，${idea}`);
    expect(episodes).toHaveLength(count);
    // No `told` is passed, so the episodes don't know of each other. That no description repeats
    // depends on the outline giving each scene to one episode.
    const scenes = episodes.flatMap(({ title, summary }) =>
      writeScenes({ genre, overview, cast: characters, title, description: summary }),
    );
    const descriptions = scenes.map(({ description }) => description);
    expect(new Set(descriptions).size).toBe(scenes.length);
    expect(scenes.length).toBeGreaterThan(10);
    for (const { dialogues = [] } of scenes) {
      expect(dialogues.length).toBeGreaterThan(2);
      for (const line of dialogues) expect(line.character_name).toMatch(/^\p{L}{1,6}$/u);
    }
    // Finds placeholders that `tell` left in the text, and missing values that were joined into
    // it.
    expect(JSON.stringify(scenes)).not.toMatch(/\{[事故地物身]|undefined/);
  }
});

const linesOf = (scenes: ReturnType<typeof writeScenes>) =>
  scenes.flatMap(({ dialogues = [] }) => dialogues.map(({ content }) => content));

it("tells an episode in other words each time", () => {
  const { genre, overview, characters: cast, episodes } = writeOutline("悬疑，三集");
  const { title, summary: description } = episodes[1]!;
  const chapter = { genre, overview, cast, title, description };
  let scenes = writeScenes(chapter);
  for (let time = 1; time <= 3; time++) {
    // Only the previous version is passed, so a line may return after two rounds, but not after
    // one.
    const next = writeScenes({ ...chapter, told: JSON.stringify(scenes) });
    expect(next).toHaveLength(scenes.length);
    expect(linesOf(next).filter((line) => linesOf(scenes).includes(line))).toEqual([]);
    scenes = next;
  }
});
