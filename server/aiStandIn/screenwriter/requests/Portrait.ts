import type { AppScript } from "../changes/AppScript";

/** All that a request says of one person: "加一个" with the clauses "院长" and "五十多岁". */
export interface Portrait {
  /** The request without the description: "给林夏加一个" for a newcomer, "把林夏写得" for one of the cast. */
  readonly before: string;
  readonly clauses: string[];
}

/** A clause of a message, and the context that tells whom it is about. */
export interface Clause {
  readonly words: string;
  readonly former: readonly string[];
  readonly next: readonly string[];
  /** The person described right before, on whom this clause may go on. */
  readonly told: Portrait | undefined;
  /** Whether the clauses before were about an episode or a scene. */
  readonly isOfScene: boolean;
  readonly script: AppScript;
}

export const newcomer = (...clauses: string[]): Portrait => ({ before: "加一个", clauses });

export const described = (who: string, ...clauses: string[]): Portrait => ({
  before: `把${who}写得`,
  clauses,
});

export const isNewcomer = (told: Portrait | undefined): boolean =>
  told?.before.endsWith("个") ?? false;

/** The described person's name, such as "林夏" of "把林夏写得". Empty for a newcomer. */
export const describedIn = (told: Portrait | undefined): string =>
  /^把(.+)写得$/.exec(told?.before ?? "")?.[1] ?? "";
