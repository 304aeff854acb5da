import { randomUUID } from "node:crypto";
import { Dice } from "../../media/Dice";
import type { Draft, Scene } from "../Project";
import { NUMBER, readNumber } from "../story/numbers";
import { type Moment, MOODS, taleOf } from "../story/tales";
import { ideaOf, patternOf, type Player, teller } from "../story/teller";
import { ownMoments } from "../story/writeScenes";
import {
  type AppEpisode,
  type AppScene,
  type AppScript,
  episodeIn,
  withEpisode,
} from "./AppScript";

const REMOVAL = new RegExp(
  `(?:删掉|删除|去掉|删了).*?(?:第\\s*(${NUMBER})\\s*[场幕]|最后一[场幕])`,
);
const ENDING = /结尾|结局|最后|收尾|末尾/;

/** What is only asking, around what is to happen. */
const ASKING =
  /^(请|麻烦|帮我|希望|我想要?|能不能|可以|再|给|在|把|将)+|第\s*[\d一二两三四五六七八九十]+\s*[集话](的?(结尾|开头|最后))?[里中的]?|(再?(增加|加上|添加|加入|加|来|写)(一[场段个幕])?)|^(改成|改为|写成|让)|的?(一场)?(戏|情节|桥段|剧情|场景)$|^的?(结尾|结局|开头)(改成|改为|写成)?/g;

export function removeScene(script: AppScript, instructions: string): AppScript | undefined {
  const removal = REMOVAL.exec(instructions);
  const episode = episodeIn(script, instructions);
  if (!removal || !episode) return undefined;
  const place = removal[1] ? readNumber(removal[1]) - 1 : episode.scenes.length - 1;
  const scenes = episode.scenes.filter((_, index) => index !== place);
  return withEpisode(script, episode, { scenes });
}

/** Gives an ending another turn, or adds a scene of the wanted mood. */
export function changeMood(script: AppScript, instructions: string): AppScript | undefined {
  const mood = MOODS.find(({ words }) => words.source !== "." && words.test(instructions));
  if (!mood || eventIn(instructions.replace(mood.words, "")).length > 8) return undefined;

  const text = JSON.stringify(script);
  const unused = mood.moments.filter(({ gist }) => !patternOf(gist).test(text));
  const moments = unused.length > 0 ? unused : mood.moments;
  const named = episodeIn(script, instructions);
  const change = ENDING.test(instructions) ? changeEnding : addMoment;
  if (named) return change(script, named, new Dice(instructions).pick(moments));

  return spread(script.episodes, moments.length).reduce(
    (changed, episode, index) => change(changed, episode, moments[index]!),
    script,
  );
}

/** Some of the episodes, from all over the story. */
function spread<T>(episodes: readonly T[], count: number): T[] {
  const most = Math.min(count, episodes.length);
  return Array.from(
    { length: most },
    (_, index) => episodes[Math.floor(((index + 1) * episodes.length) / most) - 1]!,
  );
}

function changeEnding(script: AppScript, episode: AppEpisode, moment: Moment): AppScript {
  const { scene, tell } = tellerFor(script);
  const sentences = episode.description?.match(/[^。]+。?/g) ?? [];
  const description = [...sentences.slice(0, -1), tell(moment.gist)].join("");
  const last = episode.scenes.at(-1);
  if (!last) return withEpisode(script, episode, { description });

  const { dialogues: lines = [] } = last;
  const ending = scene(moment, 0);
  const changed = {
    ...last,
    description: `${last.description ?? ""}${ending.description}`,
    stageDirection: ending.stage_direction,
    dialogues: [...lines.slice(0, Math.ceil(lines.length / 2)), ...(ending.dialogues ?? [])],
  };
  return withEpisode(script, episode, {
    description,
    scenes: [...episode.scenes.slice(0, -1), changed],
  });
}

export function addMoment(
  script: AppScript,
  episode: AppEpisode,
  moment: Moment,
  cast?: readonly Player[],
): AppScript {
  const { scene, tell } = tellerFor(script, cast);
  const number = episode.scenes.length + 1;
  return withEpisode(script, episode, {
    description: `${episode.description ?? ""}${moment.own ?? tell(moment.gist)}`,
    scenes: number > 1 ? [...episode.scenes, asNew(scene(moment, number))] : [],
  });
}

/** Whatever else is told happens, in the person's words. */
export function addOwnScene(script: AppScript, instructions: string): AppScript | undefined {
  const event = eventIn(instructions) || instructions;
  const [moment] = ownMoments(/[。！？]$/.test(event) ? event : `${event}。`);
  const episode =
    episodeIn(script, instructions) ??
    script.episodes.findLast(({ scenes }) => scenes.length > 0) ??
    script.episodes.at(-1);
  return episode && moment && addMoment(script, episode, moment);
}

function eventIn(instructions: string): string {
  return instructions
    .replace(ASKING, "")
    .replace(ASKING, "")
    .replace(/^[，,、：:\s]+|[，,、\s]+$/g, "");
}

const tellerFor = (
  { genre = "", description = "", characters }: AppScript,
  cast: readonly Player[] = characters,
) => teller(taleOf(genre), ideaOf(description), cast);

/** Not the form of a kept scene's id: the app will create this one when it saves. */
export const asNew = (scene: Draft<Scene>): AppScene => ({
  id: `new_${randomUUID().slice(0, 8)}`,
  sceneNumber: scene.scene_number,
  location: scene.location,
  timeOfDay: scene.time_of_day,
  description: scene.description,
  stageDirection: scene.stage_direction,
  dialogues: scene.dialogues,
});
