import type { AppScript } from "../changes/AppScript";

/** What a request says of somebody. */
export interface Portrait {
  /** The words before the description: "给林夏加一个" for a newcomer, "把林夏写得" for one of the cast. */
  readonly before: string;
  readonly clauses: string[];
}

export interface Clause {
  readonly words: string;
  readonly former: readonly string[];
  readonly next: readonly string[];
  readonly told: Portrait | undefined;
  /** Whether the clauses before this one are about a scene or an episode. */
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

/** "林夏" for "把林夏写得". Empty for a newcomer. */
export const describedIn = (told: Portrait | undefined): string =>
  /^把(.+)写得$/.exec(told?.before ?? "")?.[1] ?? "";
