/*
 * Checks that lookups keep working when the transaction in which they were first prepared is
 * rolled back, alone or inside a larger one.
 */
import { expect, it } from "vitest";
import { openStore } from "./store";

it("goes on finding documents after the transaction that first looked for them has failed", () => {
  const store = openStore();
  const notes = store.collection<{ id: string; day: number }>("notes");
  notes.put({ id: "1", day: 5 });
  const look = () => [
    notes.where("day", 5).length,
    notes.below("day", 6).length,
    notes.page({ day: 5 }, { page: 1, size: 10 }).total,
  ];
  const failing = () => {
    look();
    throw new Error("no answer");
  };
  expect(() => store.transaction(failing)).toThrow("no answer");
  // Here only the inner transaction fails; the outer one catches that and completes.
  store.transaction(() => expect(() => store.transaction(failing)).toThrow("no answer"));
  expect(look()).toEqual([1, 1, 1]);
  store.close();
});
