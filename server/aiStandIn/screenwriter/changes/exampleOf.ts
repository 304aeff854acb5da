/*
 * Builds an example request for the first given episode, choosing the deed by the length of the
 * words, so that eight characters give 8 % 4 = 0 and the same request gets the same deed.
 */
import type { AppScript } from "./AppScript";
import type { Instruction } from "./Instruction";

export const heroOf = ({ characters }: AppScript): string => characters[0]?.name || "主角";

const DEEDS = ["在桥上丢了钥匙", "收到一封旧信", "第一次见到大海", "给母亲煮了一碗面"];

type ExampleBasis = Pick<Instruction, "script" | "words"> & Partial<Pick<Instruction, "episodes">>;

export const exampleOf = (
  { script, words, episodes = script.episodes }: ExampleBasis,
  who = heroOf(script),
): string => `第${episodes[0]?.episodeNumber}集让${who}${DEEDS[words.length % DEEDS.length]}`;
