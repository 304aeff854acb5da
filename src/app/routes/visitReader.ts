/*
 * Reads the untyped values of a visit, so that callers needn't test for null or trim texts
 * themselves.
 */
import type { Visit } from "../../kernel/RouteTable";

type Values = Readonly<Record<string, unknown>>;

export function argumentsOf({ arguments: given }: Pick<Visit, "arguments">): Values {
  return typeof given === "object" && given !== null ? (given as Values) : {};
}

export function textOf(value: unknown): string {
  return value === undefined || value === null ? "" : String(value).trim();
}

export function firstPresent(values: Values, ...keys: string[]): unknown {
  return keys.map((key) => values[key]).find((value) => value !== undefined && value !== null);
}

/**
 * `firstText(" ", 0)` gives `0`, since values are tested as trimmed text. `firstPresent` would
 * stop at the blank.
 */
export function firstText(...values: unknown[]): string {
  return values.map(textOf).find(Boolean) ?? "";
}
