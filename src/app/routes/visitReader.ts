import type { Visit } from "../../kernel/RouteTable";

type Values = Readonly<Record<string, unknown>>;

/** The arguments as a record, which is empty for a page without arguments. */
export function argumentsOf({ arguments: given }: Pick<Visit, "arguments">): Values {
  return typeof given === "object" && given !== null ? (given as Values) : {};
}

/** Any value as trimmed text, or "" if it is missing. */
export function textOf(value: unknown): string {
  return value === undefined || value === null ? "" : String(value).trim();
}

/** The value of the first key that exists. It may be an empty text. */
export function firstPresent(values: Values, ...keys: string[]): unknown {
  return keys.map((key) => values[key]).find((value) => value !== undefined && value !== null);
}

/** The first of these values that isn't blank, as trimmed text. */
export function firstText(...values: unknown[]): string {
  return values.map(textOf).find(Boolean) ?? "";
}
