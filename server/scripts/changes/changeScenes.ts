import { randomUUID } from "node:crypto";
import { Dice } from "../../media/Dice";
import type { Draft, Scene } from "../Project";
import { NUMBER, readNumber } from "../story/numbers";
import { type Moment, moodIn, moodNamed, taleOf } from "../story/tales";
import { patternOf } from "../story/patternOf";
import { ideaOf, type Player, teller } from "../story/teller";
import { ownMoments } from "../story/writeScenes";
import {
  type AppEpisode,
  type AppScene,
  type AppScript,
  episodeIn,
  withEpisode,
} from "./AppScript";

const ANOTHER_EPISODE = /(?:加|写|来|续)(?:上|多)?一集(?:[，,：:]|讲述?|关于)*(.*)/;
const REMOVAL = new RegExp(
  `(?:删掉|删除|去掉|删了).*?(?:第\\s*(${NUMBER})\\s*[场幕]|最后一[场幕])`,
);

/** What is more than a few characters long says what is to happen, not only how it is to feel. */
const LONGEST_MANNER = 6;

/** Words with which people say that something is to happen. */
const HAPPENING = /让|安排|加|写|结局|结尾|开头|最后|第.{1,3}[集话]/;

/** What is only asking, around what is to happen. */
const ASKING =
  /^(请|麻烦|帮我|希望|我想要?|能不能|可以|再|给|在|把|将)+|第\s*[\d一二两三四五六七八九十]+\s*[集话](的?(结尾|开头|最后))?[里中的]?|(再?(增加|加上|添加|加入|加|来|写)(一[场段个幕])?)|^的?(大?结局|结尾|开头|最后)?(改成|改为|写成|换成|要|让)|的?(一场)?(戏|情节|桥段|剧情|场景)$/g;

export function removeScene(script: AppScript, instructions: string): AppScript | undefined {
  const removal = REMOVAL.exec(instructions);
  const episode = episodeIn(script, instructions);
  if (!removal || !episode) return undefined;
  const place = removal[1] ? readNumber(removal[1]) - 1 : episode.scenes.length - 1;
  const scenes = episode.scenes.filter((_, index) => index !== place);
  return withEpisode(script, episode, { scenes });
}

/** Adds a scene of the wanted mood: to one episode, or here and there in the whole story. */
export function changeMood(script: AppScript, instructions: string): AppScript | undefined {
  const mood = moodIn(instructions);
  if (!mood || eventIn(instructions.replace(mood.words, "")).length > LONGEST_MANNER)
    return undefined;

  const text = JSON.stringify(script);
  const unused = mood.moments.filter(({ gist }) => !patternOf(gist).test(text));
  const moments = unused.length > 0 ? unused : mood.moments;
  const named = episodeIn(script, instructions);
  if (named) return addMoment(script, named, new Dice(instructions).pick(moments));

  return spread(script.episodes, moments.length).reduce(
    (changed, episode, index) => addMoment(changed, episode, moments[index]!),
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
  const event = eventIn(instructions);
  if (!event || !HAPPENING.test(instructions)) return undefined;
  const [moment] = ownMoments(/[。！？]$/.test(event) ? event : `${event}。`);
  const episode =
    episodeIn(script, instructions) ??
    script.episodes.findLast(({ scenes }) => scenes.length > 0) ??
    script.episodes.at(-1);
  return episode && moment && addMoment(script, episode, moment);
}

/** "再写一集": what it tells is the person's, or left to the writer. */
export function addEpisode(script: AppScript, instructions: string): AppScript | undefined {
  const [found, wish = ""] = ANOTHER_EPISODE.exec(instructions) ?? [];
  if (!found) return undefined;
  const { moments } = moodIn(wish) ?? moodNamed("反转");
  const event = eventIn(wish);
  const isTold = event.length > LONGEST_MANNER;
  const number = Math.max(0, ...script.episodes.map(({ episodeNumber = 0 }) => episodeNumber)) + 1;
  const moment = moments[number % moments.length]!;
  const episode = {
    id: `new_${randomUUID().slice(0, 8)}`,
    episodeNumber: number,
    title: isTold ? `第${number}集` : moment.title,
    description: isTold ? `${event}。` : tellerFor(script).tell(moment.gist),
    scenes: [],
  };
  return { ...script, episodes: [...script.episodes, episode] };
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
