/*
 * Reads one sample object to pin down how `RecordReader` picks and converts a field: which name
 * wins, when a value counts as absent, and how records merge. The tests share `record` and only
 * read it; the merging test builds its own.
 */
import { expect, it } from "vitest";
import { RecordReader } from "./RecordReader";

const record = new RecordReader({
  id: null,
  prize_id: 12,
  balance: " 120.9 ",
  empty: "",
  nothing: "null",
  on: "TRUE",
  at: "2025-01-31T09:05:07Z",
  broken: "yesterday",
  items: [{ n: 1 }, "text", null, { n: "x" }, { n: 3 }],
});

it("takes the first name that holds something, in whatever kind it comes", () => {
  expect(record.text("id", "prize_id")).toBe("12");
  expect(record.filledText("empty", "nothing", "on")).toBe("TRUE");
  // `Number` ignores the spaces around 120.9, and `Math.trunc` then cuts the fraction.
  expect(record.integer("balance")).toBe(120);
  expect(record.flag("on")).toBe(true);
  expect(record.date("at")?.getTime()).toBe(Date.UTC(2025, 0, 31, 9, 5, 7));
});

it("tells nothing from zero", () => {
  expect(record.optionalInteger("empty")).toBeUndefined();
  expect(record.optionalInteger("broken")).toBeUndefined();
  expect(record.date("broken")).toBeUndefined();
  expect(record.optionalFlag("missing")).toBeUndefined();
  expect([record.text("missing"), record.integer("missing")]).toEqual(["", 0]);
});

it("lets an empty object give way to the next name, and a missing field to the next record", () => {
  const whole = new RecordReader({ user: {}, info: "x", userInfo: { a: 1, b: null, c: "" } });
  const info = whole.inner("user", "info", "userInfo");
  const others = [
    { a: 2, b: 3, c: 4 },
    { b: 5, d: 6 },
  ].map((source) => new RecordReader(source));
  // `b` is null here, so the first of the others fills it with 3, not 5. The empty text in `c`
  // counts as present and stays.
  expect(info.or(...others).source).toEqual({ a: 1, b: 3, c: "", d: 6 });
});

it("leaves out the elements of a list that can't be read", () => {
  const numbers = record.list("items", (item) => {
    const n = item.optionalInteger("n");
    // The text "x" gives no number, so this throws and `list` drops that element.
    if (n === undefined) throw new Error("no number");
    return n;
  });
  expect(numbers).toEqual([1, 3]);
});
