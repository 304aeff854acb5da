/*
 * Finds a cast member by exact name, and refuses if a place was named too, since a person is the
 * same in all episodes.
 */
import { Refusal } from "../../../Refusal";
import type { AppCharacter } from "./AppScript";
import type { Instruction } from "./Instruction";

/** The one of the cast whom an instruction means. */
export function personIn(
  { script, words, place }: Instruction,
  who: string,
): AppCharacter | undefined {
  const person = script.characters.find(({ name }) => name && name === who);
  if (person && place)
    throw new Refusal(422, `人物在每一集里都一样，不能只改${place}。要改整部剧，请说：${words}`);
  return person;
}
