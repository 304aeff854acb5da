/** Times below this are taken for seconds: as milliseconds, they would lie in early 1970. */
const FIRST_MILLISECONDS = 1e10;

type Source = Readonly<Record<string, unknown>>;

export function isRecord(value: unknown): value is Source {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}

/**
 * Reads fields from an unknown object, where the same field may have several names.
 *
 *     const record = new RecordReader(reply);
 *     return { id: record.text("id", "prize_id"), price: record.integer("price") };
 */
export class RecordReader {
  readonly source: Source;

  constructor(source: unknown) {
    this.source = isRecord(source) ? source : {};
  }

  value(...names: string[]): unknown {
    return names.map((name) => this.source[name]).find((value) => value != null);
  }

  text(...names: string[]): string {
    return this.optionalText(...names) ?? "";
  }

  optionalText(...names: string[]): string | undefined {
    const value = this.value(...names);
    return value === undefined ? undefined : String(value);
  }

  /** The first text among these fields that isn't blank, trimmed. The text "null" counts as blank. */
  filledText(...names: string[]): string | undefined {
    return names
      .map((name) => this.text(name).trim())
      .find((text) => text !== "" && text.toLowerCase() !== "null");
  }

  /** Some servers send 0 for a missing id. */
  optionalId(...names: string[]): string | undefined {
    return names.map((name) => this.filledText(name)).find((id) => id && id !== "0");
  }

  integer(...names: string[]): number {
    return this.optionalInteger(...names) ?? 0;
  }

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

  /** Reads an ISO date, or the time since 1970 in seconds or milliseconds. */
  date(...names: string[]): Date | undefined {
    const value = this.value(...names);
    if (typeof value !== "string" && typeof value !== "number") return undefined;
    const time = this.optionalNumber(...names);
    const isSeconds = time !== undefined && Math.abs(time) < FIRST_MILLISECONDS;
    const date = new Date(isSeconds ? time * 1000 : (time ?? value));
    return Number.isNaN(date.getTime()) ? undefined : date;
  }

  /** The first of these fields that holds an object with anything in it. */
  inner(...names: string[]): RecordReader {
    const records = names.map((name) => this.source[name]).filter(isRecord);
    return new RecordReader(records.find((record) => Object.keys(record).length > 0));
  }

  /** Adds the fields that are missing here from the other records, the first of them first. */
  or(...others: readonly RecordReader[]): RecordReader {
    const fields = [this, ...others].flatMap(({ source }) => Object.entries(source));
    return new RecordReader(
      Object.fromEntries(fields.filter(([, value]) => value != null).toReversed()),
    );
  }

  /** Leaves out elements that aren't objects, and those for which `read` throws. */
  list<T>(names: string | readonly string[], read: (record: RecordReader) => T): T[] {
    return readList(this.value(...[names].flat()), read);
  }

  texts(...names: string[]): string[] {
    const value = this.value(...names);
    return Array.isArray(value) ? value.filter((text) => text != null).map(String) : [];
  }

  /** Reads a field that holds one text, a list of texts, or such a list as JSON. */
  textOrTexts(...names: string[]): string[] {
    const text = this.filledText(...names);
    if (!text || Array.isArray(this.value(...names))) return this.texts(...names).filter(Boolean);
    try {
      const texts: unknown = JSON.parse(text);
      if (Array.isArray(texts)) return new RecordReader({ texts }).texts("texts");
    } catch {
      // The text isn't JSON, but for instance an address.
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
