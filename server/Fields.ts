/*
 * Wraps an object of unknown content and hands out its fields after checking their kind and size.
 * A value that doesn't fit makes the reader throw a `flawed` refusal with status 400. The optional
 * readers treat null like a missing field. Lists are the source's own arrays, not copies.
 */
import { flawed } from "./Refusal";

interface Range {
  min: number;
  max: number;
}

export class Fields {
  private readonly source: Record<string, unknown>;

  constructor(source: unknown) {
    // `typeof` gives "object" for null and arrays too, so both need a check of their own.
    if (typeof source !== "object" || source === null || Array.isArray(source))
      throw flawed("not an object");
    this.source = source as Record<string, unknown>;
  }

  text(name: string, maxLength: number): string {
    const text = this.optionalText(name, maxLength);
    // An empty text counts as missing here, while `optionalText` returns it as it is.
    if (!text) throw flawed(`missing: ${name}`, "请填写完整后重试");
    return text;
  }

  optionalText(name: string, maxLength: number): string | undefined {
    const value = this.source[name] ?? undefined;
    if (value === undefined) return undefined;
    if (typeof value !== "string") throw flawed(`wrong kind: ${name}`);
    if (value.length > maxLength) throw flawed(`too long: ${name}`, "内容过长，请精简后重试");
    return value;
  }

  integer(name: string, { min, max }: Range): number {
    const given = this.source[name];
    // Numbers in a query string arrive as text.
    const value = typeof given === "string" && /^\d+$/.test(given) ? Number(given) : given;
    // The text "12" has become 12 by now, but "-3", "1.5" and "" are still text, so they are
    // refused.
    if (typeof value === "number" && Number.isInteger(value) && value >= min && value <= max)
      return value;
    throw flawed(`no whole number from ${min} to ${max}: ${name}`);
  }

  optionalInteger(name: string, range: Range): number | undefined {
    return this.source[name] == null ? undefined : this.integer(name, range);
  }

  optionalShare(name: string): number | undefined {
    const value = this.source[name] ?? undefined;
    // NaN fails both comparisons, so it is refused as well.
    if (value === undefined || (typeof value === "number" && value >= 0 && value <= 1))
      return value;
    throw flawed(`no share from 0 to 1: ${name}`);
  }

  flag(name: string, otherwise: boolean): boolean {
    // Only null or a missing field gives `otherwise`; a given false stays false.
    const value = this.source[name] ?? otherwise;
    if (typeof value !== "boolean") throw flawed(`wrong kind: ${name}`);
    return value;
  }

  list(name: string, maxLength: number): unknown[] {
    const value = this.source[name];
    if (!Array.isArray(value)) throw flawed(`wrong kind: ${name}`);
    if (value.length > maxLength) throw flawed(`too long: ${name}`, "内容过长，请精简后重试");
    return value;
  }

  optionalList(name: string, maxLength: number): unknown[] | undefined {
    return this.source[name] == null ? undefined : this.list(name, maxLength);
  }

  texts(name: string, { count, length }: { count: number; length: number }): string[] {
    const texts = this.optionalList(name, count) ?? [];
    if (texts.every((text) => typeof text === "string" && text.length <= length))
      return texts as string[];
    throw flawed(`wrong kind: ${name}`);
  }

  oneOf<T extends string | number>(name: string, choices: readonly T[]): T {
    // Compares strictly, so the text "1" doesn't match the choice 1.
    const choice = choices.find((each) => each === this.source[name]);
    if (choice === undefined) throw flawed(`wrong kind: ${name}`);
    return choice;
  }

  /** An empty list counts as missing. */
  someOf<T extends string | number>(name: string, choices: readonly T[]): T[] | undefined {
    // The list may be no longer than the choices, but it may still name one of them twice.
    const given = this.optionalList(name, choices.length) ?? [];
    if (given.some((value) => !choices.some((each) => each === value)))
      throw flawed(`wrong kind: ${name}`);
    return given.length > 0 ? (given as T[]) : undefined;
  }

  json(name: string, maxLength: number): unknown {
    const value = this.source[name] ?? undefined;
    // The limit applies to the value's length as JSON text. The check for undefined comes first
    // because `JSON.stringify` gives no text for it.
    if (value !== undefined && JSON.stringify(value).length > maxLength)
      throw flawed(`too long: ${name}`, "内容过长，请精简后重试");
    return value;
  }

  inner(name: string): Fields {
    // A missing object is read as an empty one, so that the error comes from the first required
    // field inside it.
    return new Fields(this.source[name] ?? {});
  }
}
