import { randomUUID } from "node:crypto";
import { Refusal } from "../../Refusal";
import { ENDING, spotFor } from "./addScenes";
import type { AppScript } from "./AppScript";
import { inScenes, type Instruction } from "./Instruction";

/** "第3集第4场让林夏说“别怕”": at the end of the scene. */
export function addLine(
  instruction: Instruction,
  characterName: string,
  content: string,
): AppScript | undefined {
  const { script, words, place, episodes, scene } = instruction;
  const isKnown = script.characters.some(({ name }) => name === characterName);
  if (!isKnown && characterName !== "旁白") return undefined;
  const isPlaced = place || ENDING.test(words);
  const spoken = scene ?? (isPlaced ? spotFor(instruction).episode.scenes.at(-1) : undefined);
  if (!spoken)
    throw new Refusal(422, `这句话加在哪一场？比如：第1集第1场让${characterName}说“${content}”`);
  const line = { id: randomUUID(), characterName, content };
  return inScenes({ ...instruction, episodes, scene: spoken }, (each) => ({
    ...each,
    dialogues: [...each.dialogues, line],
  }));
}
