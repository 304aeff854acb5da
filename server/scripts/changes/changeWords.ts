/*
 * Carries out the changes that put other words into a script: titles, summaries, places, times of
 * day and plain replacements. The place, episodes and scene of the instruction decide how much of
 * the script is touched, and the result is a new script beside the old one. Undefined means that
 * the words ask for something else, while a Refusal is thrown where the wish is understood but
 * can't be met as it was said. Replacements go through replacer, which counts the length of the
 * new texts before it joins them.
 */
import { Refusal } from "../../Refusal";
import { placeIn, premiseOf } from "../story/premise";
import { plotFor } from "../story/plotFor";
import { asSentence } from "../story/sentencesOf";
import { taleOf } from "../story/tales";
import { ideaOf, teller } from "../story/teller";
import {
  type AppScript,
  isSame,
  refuseTooLong,
  reword,
  withEpisode,
  withEpisodes,
} from "./AppScript";
import { inScenes, type Instruction } from "./Instruction";

/** Nobody who names a part of a story means these very words, unless they are quoted. */
const PART =
  /(?:结局|结尾|开头|剧情|情节|故事|剧本?|台词|对白|对话|旁白|全部|性格|节奏|风格|感觉|气氛|关系|感情线?|类型|题材|简介|名字|标题|背景|时代|年代|地点|时间|[他她们]|^把)$/;

/**
 * The whole text has to be a time of day: 深夜 matches, 深夜的海边 doesn't, and changeSetting then looks
 * for a place in it.
 */
const TIME =
  /^(?:[早晚]上|清晨|黎明|凌晨|白天|上午|中午|下午|午后|傍晚|黄昏|深夜|半夜|夜[里晚]|雨夜)$/;

/** "码头附近" */
const AT_PLACE = /^(?:里面?|上|外面?|门口|附近|旁边?)?$/;
/** "林夏家" */
const SOMEONES = /^.{1,4}(?<![大回全])家$/;
/** "把背景改成古代" means no place. */
const ERA = /[代朝年]$|民国|未来|过去|世纪/;

/** "把标题改成《雾里有人》" */
export function changeTitle(
  { script, place, scene, episodes }: Instruction,
  title: string,
): AppScript | undefined {
  if (!place) return { ...script, title };
  const [episode, ...others] = episodes;
  // An episode title fits exactly one episode, so a scene or a second episode gives nothing. The !
  // counts on a named place bringing at least one episode.
  return scene || others.length > 0 ? undefined : withEpisode(script, episode!, { title });
}

/** "标题太土了，换一个" */
export function inventTitle({ script, place }: Instruction): AppScript | undefined {
  if (place) return undefined;
  const { title: former, genre = "", description = "", characters } = script;
  const [tale, idea] = [taleOf(genre), ideaOf(description)];
  const titles = plotFor(tale, idea).titles.map(teller(tale, idea, characters).tell);
  // With the titles A, B and C, a script called A gets B and one called B gets A.
  return { ...script, title: titles.find((title) => title !== former) };
}

/** "把第2集改名为《海边》". Without the episode it may be about a person. */
export const changeEpisodeTitle = (
  instruction: Instruction,
  title: string,
): AppScript | undefined => (instruction.place ? changeTitle(instruction, title) : undefined);

/** "把地点改成孤岛", "第2集第1场的地点改成医院" */
export function changePlace(instruction: Instruction, to: string): AppScript | undefined {
  const { script, place, scene } = instruction;
  if (scene) return inScenes(instruction, (each) => ({ ...each, location: to }));
  // An episode has many scenes, so the answer shows how to name one, with the episode and the new
  // place already filled in.
  if (place) throw new Refusal(422, `请说出是哪一场，比如：${place}第1场的地点改成${to}`);

  // 古代 or 民国 after 背景 is left to changeGenre, whose form takes 背景 as well.
  if (ERA.test(to)) return undefined;

  const idea = ideaOf(script.description ?? "");
  const { city } = premiseOf(idea);
  // Like is exchanged for like: a new city replaces the city of the idea, and any other place
  // replaces the one the teller has for this genre and idea.
  const isCity = premiseOf(to).city === to;
  const from = isCity ? city : teller(taleOf(script.genre ?? ""), idea, []).place;
  // Without a former place there is nothing to search for, so the new one goes in front of the
  // scene locations.
  const moved = from ? replaceAll(script, from, to) : withCity(script, to);
  if (from && isSame(moved, script))
    throw new Refusal(422, `请说出原来的地点，比如：把${from}改成${to}`);
  const { description = "" } = moved;
  // Later changes read the place out of the description through ideaOf, so the new one has to be
  // found there. If the replacement didn't bring it in, a sentence in front does.
  return ideaOf(description).includes(to)
    ? moved
    : { ...moved, description: `故事发生在${to}，${description}` };
}

/**
 * 上海 and 码头 give 上海·码头; a scene without a location gets the city alone, since the filter drops the
 * empty part before the join.
 */
function withCity(script: AppScript, city: string): AppScript {
  const episodes = script.episodes.map((episode) => ({
    ...episode,
    scenes: episode.scenes.map((scene) => ({
      ...scene,
      location: [city, scene.location].filter(Boolean).join("·"),
    })),
  }));
  return { ...script, episodes };
}

/** "第2集第1场改到医院里", "第1集第2场改成晚上" */
export function changeSetting(instruction: Instruction, to: string): AppScript | undefined {
  if (!instruction.scene) return undefined;
  if (TIME.test(to)) return changeTime(instruction, to);
  const place = placeIn(to) ?? SOMEONES.exec(to)?.[0];
  if (!place) return undefined;
  // With 码头 as the place, 码头附近 leaves 附近 after it, which AT_PLACE accepts. With 医院 as the place,
  // 去医院 leaves 去 before it: that is a deed, not a setting.
  const [before = "", after = ""] = to.split(place);
  return /[在去到]/.test(before) || !AT_PLACE.test(after)
    ? undefined
    : changePlace(instruction, to);
}

/** "第2集第1场的时间改成深夜", "时间都改成白天" */
export function changeTime(instruction: Instruction, timeOfDay: string): AppScript | undefined {
  const { scene, place, words } = instruction;
  // Without a scene, many scenes change at once, so this needs a known time of day and either a
  // named episode or 都 or 全 in the words.
  const isForAll = TIME.test(timeOfDay) && (place || /都|全/.test(words));
  return scene || isForAll ? inScenes(instruction, (each) => ({ ...each, timeOfDay })) : undefined;
}

/** "第2集的梗概改成两人一起去海边" */
export function changeSummary(
  { script, place, episodes, scene }: Instruction,
  summary: string,
): AppScript | undefined {
  const description = asSentence(summary);
  const [episode, ...others] = episodes;
  if (!place) return { ...script, description };
  return scene || others.length > 0 ? undefined : withEpisode(script, episode!, { description });
}

/** "把怀表换成戒指" */
export const replaceThing = (
  instruction: Instruction,
  from: string,
  to: string,
): AppScript | undefined =>
  PART.test(from) || instruction.script.characters.some(({ name }) => name && from.includes(name))
    ? undefined
    : replaceWords(instruction, from, to.replace(/^一[把个只条张封件枚本支台块部幅](?=..)/, ""));

export function replaceWords(instruction: Instruction, from: string, to: string): AppScript {
  const { script, place, episodes, scene } = instruction;
  const replace = replacer(from, to);
  // The narrowest part wins: the scene, then the named episodes, then the whole script.
  const changed = scene
    ? inScenes(instruction, (each) => reword(each, replace))
    : place
      ? withEpisodes(script, episodes, (episode) => reword(episode, replace))
      : reword(script, replace);
  if (isSame(changed, script)) throw new Refusal(422, `${place || "剧本"}里没有“${from}”`);
  return changed;
}

export function replaceAll<Part>(part: Part, from: string, to: string, spared?: string): Part {
  const replace = replacer(from, to);
  // The spared field comes back as it stands, and its length isn't counted.
  return reword(part, (text, field) => (field === spared ? text : replace(text)));
}

/** Refuses texts that get too long together, before it writes them: a word may stand there a million times. */
function replacer(from: string, to: string): (text: string) => string {
  if (from.length === 1)
    throw new Refusal(422, `只改“${from}”一个字，会改错别的词，请连着前后的字一起说`);
  // Kept outside the returned function, so that it adds up over all texts of one change.
  let length = 0;
  return (text) => {
    const parts = text.split(from);
    // Ten characters with 怀表 in them twice split into 3 parts; with 金戒指 instead they count 10 + 2
    // × (3 − 2) = 12.
    length += text.length + (parts.length - 1) * (to.length - from.length);
    refuseTooLong(length);
    return parts.join(to);
  };
}
