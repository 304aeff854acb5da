/** A smaller number of milliseconds would be a day of early 1970. */
const FIRST_MILLISECONDS = 1e10;

type Source = Readonly<Record<string, unknown>>;

export function isRecord(value: unknown): value is Source {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}

/**
 * Reads a record from a server's object, whose values come under several names and in several kinds.
 * Each call takes the value of the first name that holds something other than null.
 *
 *     const record = new RecordReader(reply);
 *     return { id: record.text("id", "prize_id"), price: record.integer("price") };
 */
export class RecordReader {
  readonly source: Source;

  /** Anything but an object reads like an empty one. */
  constructor(source: unknown) {
    this.source = isRecord(source) ? source : {};
  }

  value(...names: string[]): unknown {
    return names.map((name) => this.source[name]).find((value) => value != null);
  }

  /** Any value in its text form; empty when there is none. */
  text(...names: string[]): string {
    return this.optionalText(...names) ?? "";
  }

  optionalText(...names: string[]): string | undefined {
    const value = this.value(...names);
    return value === undefined ? undefined : String(value);
  }

  /** The first name whose text has something in it, trimmed. A literal "null" is nothing. */
  filledText(...names: string[]): string | undefined {
    return names
      .map((name) => this.text(name).trim())
      .find((text) => text !== "" && text !== "null");
  }

  integer(...names: string[]): number {
    return this.optionalInteger(...names) ?? 0;
  }

  /** Numbers also come as texts; fractions are cut off, and what is no number is nothing. */
  optionalInteger(...names: string[]): number | undefined {
    const number = this.optionalNumber(...names);
    return number === undefined ? undefined : Math.trunc(number);
  }

  optionalNumber(...names: string[]): number | undefined {
    const value = this.value(...names);
    if (typeof value === "string" && value.trim() === "") return undefined;
    const number = Number(value);
    return Number.isFinite(number) ? number : undefined;
  }

  flag(...names: string[]): boolean {
    return this.optionalFlag(...names) ?? false;
  }

  optionalFlag(...names: string[]): boolean | undefined {
    const value = this.value(...names);
    return value === undefined
      ? undefined
      : ["true", "1"].includes(String(value).trim().toLowerCase());
  }

  /** An ISO text, or the time since the epoch, in milliseconds or in seconds. */
  date(...names: string[]): Date | undefined {
    const value = this.value(...names);
    if (typeof value !== "string" && typeof value !== "number") return undefined;
    const time = this.optionalNumber(...names);
    const isSeconds = time !== undefined && Math.abs(time) < FIRST_MILLISECONDS;
    const date = new Date(isSeconds ? time * 1000 : (time ?? value));
    return Number.isNaN(date.getTime()) ? undefined : date;
  }

  /** The object inside the object; a missing one reads as empty. */
  inner(...names: string[]): RecordReader {
    return new RecordReader(this.value(...names));
  }

  /** The objects of a list. Other elements, and those that `read` throws on, are left out. */
  list<T>(names: string | readonly string[], read: (record: RecordReader) => T): T[] {
    return readList(this.value(...[names].flat()), read);
  }

  texts(...names: string[]): string[] {
    const value = this.value(...names);
    return Array.isArray(value) ? value.filter((text) => text != null).map(String) : [];
  }

  /** For a value that is one text, a list of them, or that list as JSON. */
  textOrTexts(...names: string[]): string[] {
    const text = this.filledText(...names);
    if (!text || Array.isArray(this.value(...names))) return this.texts(...names).filter(Boolean);
    try {
      const texts: unknown = JSON.parse(text);
      if (Array.isArray(texts)) return new RecordReader({ texts }).texts("texts");
    } catch {
      // An address, for one, is no JSON.
    }
    return [text];
  }
}

export function readList<T>(value: unknown, read: (record: RecordReader) => T): T[] {
  if (!Array.isArray(value)) return [];
  return value.filter(isRecord).flatMap((element) => {
    try {
      return [read(new RecordReader(element))];
    } catch {
      return [];
    }
  });
}
