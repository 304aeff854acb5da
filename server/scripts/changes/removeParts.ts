/*
 * Takes a scene, a single line or all lines of a speaker out of a script. Lines go through one
 * shared helper, which builds changed scenes and refuses if the script is the same afterwards. An
 * instruction that doesn't fit gives undefined, while one that is understood but can't be done
 * throws a refusal.
 */
import { Refusal } from "../../Refusal";
import { type AppLine, type AppScript, isSame, withEpisode } from "./AppScript";
import { inScenes, type Instruction } from "./Instruction";

const NARRATOR = "旁白";

/** "删掉第2集最后一场" */
export function removeScene({
  script,
  place,
  episodes,
  scene,
}: Instruction): AppScript | undefined {
  const [episode] = episodes;
  if (!place || !episode) return undefined;
  if (!scene) throw new Refusal(422, `整集还删不了，可以删掉一场戏，比如：删掉${place}第1场`);
  // Compares by identity, so the scene has to be the very object that the episode holds.
  return withEpisode(script, episode, { scenes: episode.scenes.filter((each) => each !== scene) });
}

/** "删掉第1集里的“你听。”这句话" */
export function removeLine(instruction: Instruction, words: string): AppScript {
  const { episodes, scene } = instruction;
  const scenes = scene ? [scene] : episodes.flatMap((episode) => episode.scenes);
  const lines = scenes.flatMap(({ dialogues }) => dialogues);
  const whole = lines.filter(({ content }) => content === words);
  // A line that matches entirely wins over lines that merely contain the words. If none is found,
  // the helper below refuses.
  const meant = whole.length > 0 ? whole : lines.filter(({ content }) => content?.includes(words));
  if (meant.length > 1)
    throw new Refusal(422, `有 ${meant.length} 句“${words}”，请写出整句，或说出是哪一场`);
  return withoutLines(instruction, (line) => meant.includes(line), `“${words}”这句台词`);
}

/** "删掉第1集第2场林夏的台词", "去掉旁白" */
export function removeSpeech(instruction: Instruction, speaker: string): AppScript | undefined {
  const isKnown = instruction.script.characters.some(({ name }) => name === speaker);
  // Narration may go from the whole script, but a character's lines only with a place given.
  if (speaker !== NARRATOR && !(isKnown && instruction.place)) return undefined;
  return withoutLines(
    instruction,
    ({ characterName }) => characterName === speaker,
    `${speaker}的台词`,
  );
}

function withoutLines(
  instruction: Instruction,
  isMeant: (line: AppLine) => boolean,
  name: string,
): AppScript {
  const changed = inScenes(instruction, (scene) => ({
    ...scene,
    dialogues: scene.dialogues.filter((line) => !isMeant(line)),
  }));
  if (isSame(changed, instruction.script))
    throw new Refusal(422, `${instruction.place || "剧本"}里没有${name}`);
  return changed;
}
