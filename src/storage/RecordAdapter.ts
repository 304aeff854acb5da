/*
 * Turns objects into numbered field lists and back. A RecordAdapter ties each field name to a
 * number and a Kind, which converts the value; being a Kind itself, it can be nested in other
 * records or in `listOf`. Writing converts without checking, while reading checks the type id, the
 * length and each value before the model is constructed, so bad data throws instead of giving a
 * half-filled record.
 */
import { isRecord } from "../kernel/RecordReader";

export interface Kind<T> {
  write(value: T): unknown;
  read(stored: unknown): T;
}

type Field<T> = readonly [index: number, kind: Kind<T>, presence?: "required"];

/** Makes the compiler ask for a number for every field, so that none is forgotten. */
type Fields<T> = {
  /**
   * Methods are left out, and `-?` makes optional fields ask for a number too.
   */
  readonly [Name in keyof T as T[Name] extends Function ? never : Name]-?: Field<
    NonNullable<T[Name]>
  >;
};

interface TypedRecord {
  readonly $type: number;
  /** [2, 0, "林夏", 1, 30] has two fields: number 0 is "林夏", and number 1 is 30. */
  readonly fields: readonly unknown[];
}

export const isTypedRecord = (value: unknown): value is TypedRecord =>
  isRecord(value) && typeof value.$type === "number" && Array.isArray(value.fields);

/**
 * Writes and reads a record by its type id and the numbers of its fields, so that the names in the code can
 * change.
 */
export class RecordAdapter<T extends object, Derived extends keyof T = never> implements Kind<T> {
  readonly typeId: number;
  readonly #Model: new (fields: Partial<T>) => T;
  readonly #fields: [name: string, field: Field<unknown>][];

  constructor(
    typeId: number,
    Model: new (fields: Partial<T>) => T,
    fields: NoInfer<Fields<Omit<T, Derived>>>,
  ) {
    this.typeId = typeId;
    this.#Model = Model;
    this.#fields = Object.entries(fields);
  }

  holds(stored: unknown): stored is TypedRecord {
    return isTypedRecord(stored) && stored.$type === this.typeId;
  }

  write(record: T): TypedRecord {
    const pairs = this.#fields.flatMap(([name, [index, kind]]) => {
      const value = record[name as keyof T];
      // A missing value still takes up its pair, which keeps the count right; `read` treats null
      // as no value.
      return [index, value == null ? null : kind.write(value)];
    });
    return { $type: this.typeId, fields: [this.#fields.length, ...pairs] };
  }

  /** Skips fields with an unknown number. An optional field without a value gets the record's default. */
  read(stored: unknown): T {
    if (!this.holds(stored)) throw new TypeError(`Not a record of type ${this.typeId}`);
    const values = valuesByIndex(stored);
    const fields = this.#fields.flatMap(([name, [index, kind, presence]]) => {
      const value = values.get(index);
      if (value != null) return [[name, kind.read(value)]];
      if (presence) throw new TypeError(`A record of type ${this.typeId} needs its ${name}`);
      return [];
    });
    return new this.#Model(Object.fromEntries(fields));
  }
}

function valuesByIndex({ fields: [count, ...pairs] }: TypedRecord): Map<unknown, unknown> {
  // A count of 2 needs four items after it, so [2, 0, "林夏", 1] throws. Items beyond the count are
  // ignored, and of two pairs with the same number the later one wins.
  if (typeof count !== "number" || pairs.length < 2 * count)
    throw new RangeError("Not enough bytes available.");
  return new Map(Array.from({ length: count }, (_, at) => [pairs[2 * at], pairs[2 * at + 1]]));
}

const plain = <T>(name: string, fits: (stored: unknown) => stored is T): Kind<T> => ({
  write: (value) => value,
  read(stored) {
    if (!fits(stored)) throw new TypeError(`Not a ${name}: ${typeof stored}`);
    return stored;
  },
});

const list = plain("list", Array.isArray);

export const text = plain("text", (stored) => typeof stored === "string");
export const flag = plain("flag", (stored) => typeof stored === "boolean");
export const real = plain("number", (stored) => typeof stored === "number");
export const map = plain("map", isRecord);

/**
 * Drops the fraction on reading only: a stored 2.9 is read as 2, and -2.9 as -2.
 */
export const integer: Kind<number> = { ...real, read: (stored) => Math.trunc(real.read(stored)) };

export const date: Kind<Date> = {
  write: (value) => value.getTime(),
  read: (stored) => new Date(real.read(stored)),
};

/**
 * One unfit item makes the whole list fail to read.
 */
export const listOf = <T>(kind: Kind<T>): Kind<readonly T[]> => ({
  write: (values) => values.map((value) => kind.write(value)),
  read: (stored) => list.read(stored).map((value) => kind.read(value)),
});
