import { premiseOf } from "../story/premise";
import { taleOf } from "../story/tales";
import { ideaOf, teller } from "../story/teller";
import { type AppScript, EPISODE, episodeIn, withEpisode } from "./AppScript";

const REPLACING =
  /(?:把|将)?[“「《]?([^，。“”「」《》]{1,20}?)[”」》]?(?:的名字)?(?:改名为|改名叫|改名|改叫|改成|改为|换成|替换为)[“「《]?(.{1,20}?)[”」》]?(?:[，。！；\s]|$)/u;
const TITLE =
  /(标题|片名|剧名|名字|题目)(?:改成|改为|改叫|换成|叫做?)[“「《]?(.{1,30}?)[”」》]?(?:[，。！；\s]|$)/u;
const PLACE =
  /(?:(?:地点|背景|城市|发生地|场景)(?:改成|改为|换成|改到|换到|设在|放在)|(?:搬到|挪到|放到))(?:了|一[个座家])?([\p{Script=Han}]{2,10}?)(?:去|里|[，。！；\s]|$)/u;
const TRAIT =
  /(?:把|将|让)?([^，。]+?)(?:的(?:职业|身份|性格|年龄|人设)(?:改成|改为|换成|变成|设为)(.{1,30}?)|(?:改成|改为|变成)(.{0,10}(?:[人员师生者手家警妈爸]|反派|卧底)))(?:[，。！；]|$)/u;

/** Fields that hold no words. */
const FIXED = /(id|url|status)$/i;

export function changeTrait(script: AppScript, instructions: string): AppScript | undefined {
  const [, name, stated, kind] = TRAIT.exec(instructions) ?? [];
  const trait = stated ?? kind;
  const character = script.characters.find((each) => each.name && each.name === name);
  if (!character || !trait) return undefined;
  const changed = { ...character, description: `${trait}。${character.description ?? ""}` };
  return {
    ...script,
    characters: script.characters.map((each) => (each === character ? changed : each)),
  };
}

export function changeTitle(script: AppScript, instructions: string): AppScript | undefined {
  const [, kind, title] = TITLE.exec(instructions) ?? [];
  const episode = episodeIn(script, instructions);
  // "林夏的名字改成苏晴" is about her.
  if (!title || (kind === "名字" && !episode && !/剧|故事|^名字/.test(instructions)))
    return undefined;
  return episode ? withEpisode(script, episode, { title }) : { ...script, title };
}

export function changePlace(script: AppScript, instructions: string): AppScript | undefined {
  const [, to] = PLACE.exec(instructions) ?? [];
  if (!to) return undefined;
  const idea = ideaOf(script.description ?? "");
  const { city } = premiseOf(idea);
  const isCity = premiseOf(to).city === to;
  const from = isCity ? city : teller(taleOf(script.genre ?? ""), idea, []).place;
  const moved = from ? replaceAll(script, from, to) : withCity(script, to);
  const { description = "" } = moved;
  return ideaOf(description).includes(to)
    ? moved
    : { ...moved, description: `故事发生在${to}，${description}` };
}

function withCity(script: AppScript, city: string): AppScript {
  const episodes = script.episodes.map((episode) => ({
    ...episode,
    scenes: episode.scenes.map((scene) => ({ ...scene, location: `${city}·${scene.location}` })),
  }));
  return { ...script, episodes };
}

export function replaceWords(script: AppScript, instructions: string): AppScript | undefined {
  const [, from, to] = REPLACING.exec(instructions) ?? [];
  if (!from || !to || EPISODE.test(from)) return undefined;
  const changed = replaceAll(script, from, to);
  return JSON.stringify(changed) === JSON.stringify(script) ? undefined : changed;
}

function replaceAll(script: AppScript, from: string, to: string): AppScript {
  return JSON.parse(JSON.stringify(script), (key, value: unknown) =>
    typeof value === "string" && !FIXED.test(key) ? value.replaceAll(from, () => to) : value,
  );
}
