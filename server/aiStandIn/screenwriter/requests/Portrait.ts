import type { AppScript } from "../changes/AppScript";

/** What an order says of somebody, one clause after the other. */
export interface Portrait {
  /** "给林夏加一个", "把林夏写得" */
  readonly before: string;
  readonly clauses: string[];
}

/** A clause of a message, with what helps to see whom it is about. */
export interface Clause {
  readonly words: string;
  readonly former: readonly string[];
  readonly next: readonly string[];
  /** What was said of somebody right before it. */
  readonly told: Portrait | undefined;
  /** Whether an episode or a scene was named, and nobody since. */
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

/** "林夏" of "把林夏写得" */
export const describedIn = (told: Portrait | undefined): string =>
  /^把(.+)写得$/.exec(told?.before ?? "")?.[1] ?? "";
