/*
 * Puts a new scene where an old one was, or gives the story another ending. Both ways turn the
 * wish into a moment, add it to the script, and then remove the scene it replaces. An ending that
 * exists only in an outline has no scene to remove, so its last sentence is dropped instead.
 */
import { sentencesOf } from "../story/sentencesOf";
import type { Moment } from "../story/tales";
import { addDeed, addMoment, ENDING, endingFor, momentOf, spotFor } from "./addScenes";
import { type AppScript, withEpisode } from "./AppScript";
import { deedIn, eventIn, isSureDeed } from "./eventIn";
import type { Form } from "./Form";
import type { Instruction } from "./Instruction";
import { removeScene } from "./removeParts";

export const REPLACED_SCENE_FORMS: readonly Form[] = [
  ["把(戏|内容)?改成{…}", replaceScene, "第3集最后一场换成两人在江边散步"],
];

export const REPLACED_END_FORMS: readonly Form[] = [
  ["当时把改成让?{…}", replaceEnd, "结局改成林夏离开了小镇", "结局改成猫飞走了"],
];

/** "第3集最后一场换成两人在江边散步" */
function replaceScene(instruction: Instruction, wish: string): AppScript | undefined {
  const { script, scene } = instruction;
  const deed = deedIn(wish, script);
  // Without a sure deed there is no event, and the instruction is left undone.
  const event = deed && isSureDeed(deed) ? eventIn(wish, script) : undefined;
  return scene && event ? withOther(instruction, momentOf(event, script)) : undefined;
}

/** "结局改成猫飞走了": the story can't end in both ways. */
function replaceEnd(instruction: Instruction, wish: string): AppScript | undefined {
  if (instruction.scene || !ENDING.test(instruction.words)) return addDeed(instruction, wish);
  const moment = endingFor(instruction, wish);
  if (!moment) return undefined;
  const { episode } = spotFor(instruction);
  const scene = episode.scenes.at(-1);
  if (scene) return withOther({ ...instruction, episodes: [episode], scene }, moment);
  // Of three sentences, the first two stay, and the new ending follows them.
  const description = sentencesOf(episode.description ?? "")
    .slice(0, -1)
    .join("");
  const open = { ...episode, description };
  // The shortened episode goes into the script and into the spot alike, so that both mean the same
  // object.
  return addMoment(
    withEpisode(instruction.script, episode, open),
    { episode: open, index: 0 },
    moment,
  );
}

/** Tells something else in place of a scene. */
function withOther(instruction: Instruction, moment: Moment): AppScript | undefined {
  const { script, episodes, scene } = instruction;
  const [episode] = episodes;
  if (!episode || !scene) return undefined;
  // Added at the old scene's index before that scene is removed, since the index can't be found
  // afterwards.
  const grown = addMoment(script, { episode, index: episode.scenes.indexOf(scene) }, moment);
  const both = grown.episodes.filter(({ id }) => id === episode.id);
  // The episode is looked up again by id because adding has changed it. The place only has to be
  // non-empty for the removal to go ahead.
  return removeScene({ ...instruction, script: grown, place: "结局", episodes: both });
}
