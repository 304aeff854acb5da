import { SAID_OF_TEXT } from "../saidOfText";
import { plotsFor } from "../story/plotFor";
import { asSentence } from "../story/sentencesOf";
import { taleOf } from "../story/tales";
import { ideaOf, teller } from "../story/teller";
import { titlesFor } from "../story/writeScenes";
import { type AppScript, withEpisode, withEpisodes } from "./AppScript";
import type { Form } from "./Form";
import type { Instruction } from "./Instruction";
import { PART_OF_STORY } from "./partOfStory";

export const TITLE_FORMS: readonly Form[] = [
  ["把(剧本)?标题(改成|改?叫)(?!《){新}", changeTitle, "片名换成钟楼疑云"],
  ["把剧本(名字(改成|改?叫)|改名为)(?!《){新}", changeTitle, "把剧本改名为钟声"],
  ["把(名字(改成|改?叫)|改名为|改?叫)(?!《){新}", changeEpisodeTitle, "第2集改名为海边"],
  [
    "把(剧本)?(标题|名字)?(改成|改?叫|改名为|[:：])《{…}》",
    changeTitle,
    "把标题改成《雾里有人》",
    "第2集叫《青花碗》",
  ],
  ["把?(剧本)?(另取一个标题，?|标题另取(一个，?|，))叫{新}", changeTitle, "标题换一个，叫钟声"],
  [
    "把(剧本)?标题另取成?(一个|得)?([^“《，长短字文]{1,8}[的些点])?",
    inventTitle,
    "标题太土了，换一个更好听的",
  ],
  ["另取一个([^“《，长短字文]{1,8}的|新)?(标题|名字?)", inventTitle, "换个标题", "给第2集起个名"],
  ["让{}(其实|应该)?是{…}", tellFact, "让姐姐是个医生"],
  ["把(剧本)?(简介|梗概|概要|介绍)改成[:：]?{新}", changeSummary, "第二集的梗概改成林夏去了海边"],
];

/** "把标题改成《雾里有人》" */
export function changeTitle(
  { script, place, scene, episodes }: Instruction,
  title: string,
): AppScript | undefined {
  if (!place) return { ...script, title };
  const [episode, ...others] = episodes;
  return scene || others.length > 0 ? undefined : withEpisode(script, episode!, { title });
}

/** "标题太土了，换一个", "给第2集起个名": another one each time. */
function inventTitle({ script, place, scene, episodes }: Instruction): AppScript | undefined {
  if (scene) return undefined;
  if (place)
    return withEpisodes(script, episodes, (episode) => ({
      ...episode,
      title: nextOf(titlesFor(episode.description ?? ""), episode.title),
    }));
  const { title, genre = "", description = "", characters } = script;
  const [tale, idea] = [taleOf(genre), ideaOf(description)];
  const { tell } = teller(tale, idea, characters);
  const titles = plotsFor(tale, idea).flatMap((plot) => plot.titles.map(tell));
  return { ...script, title: nextOf(titles, title) };
}

const nextOf = (titles: readonly string[], former?: string): string | undefined =>
  titles[(titles.indexOf(former ?? "") + 1) % titles.length] ?? former;

/** "把第2集改名为《海边》". Without the episode it may be about a person. */
function changeEpisodeTitle(instruction: Instruction, title: string): AppScript | undefined {
  return instruction.place ? changeTitle(instruction, title) : undefined;
}

/** "让乘客是个小女孩": what is true all along stands in the synopsis. */
function tellFact(
  { script, place }: Instruction,
  what: string,
  fact: string,
): AppScript | undefined {
  const isTold = JSON.stringify(script).includes(what);
  const isPart = PART_OF_STORY.test(what) || script.characters.some(({ name }) => name === what);
  if (place || !isTold || isPart || SAID_OF_TEXT.test(fact)) return undefined;
  return { ...script, description: `${script.description ?? ""}${what}是${asSentence(fact)}` };
}

/** "第2集的梗概改成两人一起去海边" */
function changeSummary(
  { script, place, episodes, scene }: Instruction,
  summary: string,
): AppScript | undefined {
  const description = asSentence(summary);
  const [episode, ...others] = episodes;
  if (!place) return { ...script, description };
  return scene || others.length > 0 ? undefined : withEpisode(script, episode!, { description });
}
