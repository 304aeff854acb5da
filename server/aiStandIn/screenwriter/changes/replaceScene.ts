/*
 * Replaces the story of an episode, one scene, or the script's beginning or end by what the user
 * tells. A scene is replaced by adding the new one at its index and then removing the old one, so
 * that both steps also keep the episode's description in line. A whole episode gets a new
 * description first, and its scenes, if it has any, are then written from that. An ending or
 * opening without scenes is replaced as a sentence of the outline.
 */
import { sentencesOf } from "../story/sentencesOf";
import type { Moment } from "../story/tales";
import { titlesFor } from "../story/writeScenes";
import { titleOf } from "./addEpisode";
import { addMoment } from "./addMoment";
import { endingFor } from "./addScenes";
import { type AppEpisode, type AppScript, withEpisode } from "./AppScript";
import { Declined } from "./Declined";
import { storyIn, tellsDeed } from "./eventIn";
import type { Form } from "./Form";
import type { Instruction } from "./Instruction";
import { momentOf } from "./momentsFor";
import { removeScene } from "./removeParts";
import { rewriteEpisodes } from "./rewriteEpisodes";
import { ENDING, OPENING, spotFor } from "./spotFor";

/** Follows "写" in judgements: "写错了", "写跑题了". */
const JUDGED = "[写得了完好错崩歪废漏坏砸烂偏反不]|跑[题偏]|重复|过[头火了]";

export const RETOLD_STORY_FORMS: readonly Form[] = [
  [
    "把(戏|内容|剧情|情节|故事)?改成让?{…}",
    (instruction, wish) =>
      tellsDeed(wish, instruction.script) ? replaceEpisode(instruction, wish) : undefined,
    "第3集最后一场换成两人在江边散步",
  ],
  [
    `把?(戏|内容|剧情|情节|故事)?就?只?要?(是?写(?!${JUDGED})(的是)?|讲(的是|述)?)让?{…}`,
    replaceEpisode,
    "第3集就写他们被困在雪山上",
  ],
];

export const REPLACED_END_FORMS: readonly Form[] = [
  ["当时把改成让?{…}", replaceEdge, "结局改成林夏离开了小镇", "开头改成猫飞走了"],
];

function replaceEdge(instruction: Instruction, wish: string): AppScript | undefined {
  const { script, words } = instruction;
  // -1 and 0 fit both at() and toSpliced(), so the same number picks the last or first scene, and
  // the last or first sentence.
  const edge = ENDING.test(words) ? -1 : OPENING.test(words) ? 0 : undefined;
  const moment = edge === undefined || instruction.scene ? undefined : endingFor(instruction, wish);
  if (!moment) return undefined;
  const { episode, index } = spotFor(instruction);
  const scene = episode.scenes.at(edge!);
  if (scene) return withOther({ ...instruction, episodes: [episode], scene }, moment);
  const events = sentencesOf(episode.description ?? "").toSpliced(edge!, 1);
  const open = { ...episode, description: events.join("") };
  return addMoment(withEpisode(script, episode, open), { episode: open, index }, moment);
}

/** Replaces the instruction's scene by another one. */
function withOther(instruction: Instruction, moment: Moment): AppScript | undefined {
  const { script, episodes, scene } = instruction;
  const [episode] = episodes;
  if (!episode || !scene) return undefined;
  const grown = addMoment(script, { episode, index: episode.scenes.indexOf(scene) }, moment);
  // The episode has to be looked up again: the one from before the addition lacks the new scene,
  // and removing from it would lose that scene. The place is filled in because removeScene does
  // nothing without one.
  const both = grown.episodes.filter(({ id }) => id === episode.id);
  return removeScene({ ...instruction, script: grown, place: "结局", episodes: both });
}

/** A shorter sentence, such as "下雪天。", doesn't replace a whole episode. */
const SHORTEST = 5;

/** Replaces the whole story of an episode, or one of its scenes: "第3集改成他们被困在雪山上". */
function replaceEpisode(instruction: Instruction, wish: string): AppScript | undefined {
  const { script, episodes, scene } = instruction;
  const [episode, ...others] = episodes;
  const description = storyIn(wish, script);
  if (!description || (description.length < SHORTEST && !scene) || !episode) return undefined;
  // A story without a place could belong to any of several episodes, so the user is asked.
  if (!instruction.place && others.length > 0 && !instruction.words.startsWith("改回"))
    throw new Declined("这要放在哪里", `结局改成${wish}`);
  if (others.length > 0) return undefined;
  if (scene) return withOther(instruction, momentOf(description, script));
  const told = { ...episode, description, title: titleFor(description, episode) };
  const changed = withEpisode(script, episode, told);
  // Fetched from the changed script, so that the scenes are written from the new description and
  // not from the former one.
  const retold = changed.episodes.filter(({ id }) => id === episode.id);
  return episode.scenes.length > 0
    ? rewriteEpisodes({ ...instruction, script: changed, episodes: retold })
    : changed;
}

function titleFor(description: string, { title = "", description: former = "" }: AppEpisode) {
  // Only a bare number such as "第3集", or a title that could have been derived from the former
  // description, gives way. A title of the user's own stays.
  const isOurs = /^第.{1,3}集$/.test(title) || titlesFor(former).includes(title);
  return isOurs ? titleOf(description) : title;
}
