import type { AppScript } from "./AppScript";
import type { Instruction } from "./Instruction";

/** Gives the changed script, or nothing where something else was asked for. */
export type Change = (instruction: Instruction, ...words: string[]) => AppScript | undefined;

/** How an order is put (as `sentenceForm` reads it), what it changes, and what people say who mean it. */
export type Form = readonly [
  sentence: string,
  change: Change,
  example: string,
  ...others: readonly string[],
];
