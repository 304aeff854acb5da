import { countCharacters } from "../posts/countCharacters";
import { Refusal } from "../Refusal";

export const OFFICIAL_NAME = "官方客服";
const SHORTEST_NAME = 2;
const LONGEST_NAME = 32;
/** In UTF-16 code units. One emoji may take a dozen of them. */
export const NAME_LIMIT_UNITS = 1000;

/** Matches the invisible characters in a family emoji, for example. */
const EMOJI_JOINTS = /(?<=[\p{Extended_Pictographic}\p{Emoji_Modifier}])(?:\u200D|\uFE0F)+/gu;
/** The last character is the blank pattern of braille. */
const INVISIBLE = /[\p{C}\p{Default_Ignorable_Code_Point}\u2800]/u;
const NO_LETTERS = /[^\p{L}\p{N}]/gu;

export function checkName(name: string): void {
  const length = countCharacters(name);
  const isMisfit = length < SHORTEST_NAME || length > LONGEST_NAME || /[@<>/]/.test(name);
  if (isMisfit || INVISIBLE.test(name.replace(EMOJI_JOINTS, "")))
    throw new Refusal(400, "请设置2-32字符，不包括@<>/等无效字符");
  if (name.normalize("NFKC").replace(NO_LETTERS, "").includes(OFFICIAL_NAME))
    throw new Refusal(400, "该名字不可使用，请换一个名字");
}
