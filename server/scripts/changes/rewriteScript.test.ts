/*
 * Builds one five-episode script with the story writers, then sends Chinese orders to
 * rewriteScript and checks which episodes come back and what the answer says. Both tables share
 * that script, so the cases hold only while rewriteScript leaves its input as it was. The second
 * table expects orders that can't be followed to throw with the given words.
 */
import { expect, it } from "vitest";
import { writeOutline } from "../story/writeOutline";
import { writeScenes } from "../story/writeScenes";
import { rewriteScript } from "./rewriteScript";

const outline = writeOutline("悬疑，女法医林夏回到海边小镇寻找失踪的姐姐，五集");
const { title, overview, genre, characters } = outline;
const script = {
  title,
  description: overview,
  genre,
  characters: characters.map((character, index) => ({ ...character, id: `c${index}` })),
  episodes: outline.episodes.map((episode) => ({
    id: `e${episode.episode_number}`,
    episodeNumber: episode.episode_number,
    title: episode.title,
    description: episode.summary,
    scenes: writeScenes({
      genre,
      overview,
      cast: characters,
      title: episode.title,
      description: episode.summary,
    }),
  })),
};

const ALL = [1, 2, 3, 4, 5];

// Each row has the order, the episode numbers expected back and a pattern for the answer as JSON.
// An empty list stands for a change to the title or the characters alone.
it.each([
  ["把第三集的结尾改得更悲伤", [3], /最后一个平常的早晨|没写完的字条|终于说出“对不起”/],
  ["给林夏加一个弟弟，叫林小北", [1], /"role":"林夏的弟弟"/],
  ["改成喜剧", ALL, /"genre":"喜剧"/],
  ["把林夏改名为苏晴", ALL, /^(?!.*林夏)/s],
  ["把地点改成孤岛", ALL, /回到孤岛寻找/],
  ["第2集让林夏在码头丢了钥匙", [2], /"location":"码头".*"description":"林夏在码头丢了钥匙。"/],
  ["大结局改成圆满结局", [5], /守着一碗粥|都到齐|每一盏灯|门板/],
  ["删掉第二集最后一场", [2], /./],
  ["把林夏的职业改成记者", [], /"description":"记者。/],
  ["把标题改成《雾里有人》", [], /"title":"雾里有人"/],
  ["再写一集，讲林夏第一次见到大海", [6], /林夏第一次见到大海/],
])("follows “%s”, and leaves the other episodes alone", (instructions, changed, words) => {
  const answer = rewriteScript(script, instructions);
  expect(answer.episodes.map(({ episode_number }) => episode_number)).toEqual(changed);
  expect(JSON.stringify(answer)).toMatch(words);
});

it.each([
  ["第九集更搞笑", "剧本里没有第九集"],
  ["我不喜欢", "没看懂要怎么改"],
])("says what is wrong with “%s”", (instructions, problem) => {
  expect(() => rewriteScript(script, instructions)).toThrow(problem);
});
