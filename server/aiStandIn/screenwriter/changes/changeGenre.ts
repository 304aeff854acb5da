/*
 * Changes the genre label of the whole script, leaving the story as it is.
 */
import { Refusal } from "../../../Refusal";
import { TALES } from "../story/tales";
import type { AppScript } from "./AppScript";
import { Declined } from "./Declined";
import type { Form } from "./Form";
import type { Instruction } from "./Instruction";

const KINDS = TALES.map(({ kinds }) => kinds.source).join("|");

export const GENRE_FORMS: readonly Form[] = [
  [
    `把(整[个部])?(剧本)?{类型|题材|}(改成|还?是){${KINDS}}(题材|类型|片|剧)?`,
    changeGenre,
    "类型改成喜剧",
  ],
];

function changeGenre({ script, place }: Instruction, isNamed: string, wanted: string) {
  // A match is certain, since the form captures only words from KINDS, which is built from these
  // same patterns.
  const { genre } = TALES.find(({ kinds }) => wanted.match(kinds))!;
  if (place) return undefined;
  // Without "类型" or "题材", the user wants another story, not another label.
  if (!isNamed)
    throw new Declined(`要讲成${wanted}，得重写大纲。只换类型的名字也可以`, `类型改成${genre}`);
  if (genre === script.genre) throw new Refusal(422, `这部剧已经是“${genre}”了`);
  return { ...script, genre } satisfies AppScript;
}
