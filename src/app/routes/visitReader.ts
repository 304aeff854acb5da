import type { Visit } from "../../kernel/RouteTable";

type Values = Readonly<Record<string, unknown>>;

/** The arguments as a map; a page opened without any has an empty one. */
export function argumentsOf({ arguments: given }: Pick<Visit, "arguments">): Values {
  return typeof given === "object" && given !== null ? (given as Values) : {};
}

/** Any value as trimmed text; an absent one is empty. */
export function textOf(value: unknown): string {
  return value === undefined || value === null ? "" : String(value).trim();
}

/** The value of the first key that is present, be it empty. */
export function firstPresent(values: Values, ...keys: string[]): unknown {
  return keys.map((key) => values[key]).find((value) => value !== undefined && value !== null);
}

/** The first text with something in it. */
export function firstText(...values: unknown[]): string {
  return values.map(textOf).find(Boolean) ?? "";
}
