import { expect, test, vi } from "vitest";
import { AdapterRegistry, adapters } from "./AdapterRegistry";
import { Box } from "./Box";
import type { RecordAdapter } from "./RecordAdapter";

class Cat {
  readonly name: string;
  readonly kittens: Cat[];

  constructor(name: string, kittens: Cat[] = []) {
    this.name = name;
    this.kittens = kittens;
  }
}

const catAdapter: RecordAdapter<Cat, [string, Cat[]]> = {
  typeId: 200,
  record: Cat,
  write: (cat) => [cat.name, cat.kittens],
  read: ([name, kittens]) => new Cat(name, kittens),
};

test("only put changes a stored value", () => {
  const box = new Box();
  const given = { tags: ["a"] };
  void box.put("post", given);
  given.tags.push("b");
  box.get<typeof given>("post")?.tags.push("c");
  expect(box.get("post")).toEqual({ tags: ["a"] });
});

test("a watcher hears every change of its key and no other", () => {
  const box = new Box();
  const heard = vi.fn();
  const stop = box.watch("accepted", heard);

  void box.put("accepted", true);
  void box.put("accepted", true);
  void box.put("other", 1);
  void box.delete("accepted");
  void box.delete("accepted");
  void box.put("accepted", false);
  void box.clear();
  stop();
  void box.put("accepted", true);

  expect(heard.mock.calls.flat()).toEqual([true, true, undefined, false, undefined]);
});

test("records come back as themselves, also inside plain values", () => {
  adapters.register(catAdapter);
  const box = new Box();
  const family = { cats: [new Cat("Mia", [new Cat("Tom")])] };
  void box.put("family", family);

  const read = box.get<typeof family>("family");
  expect(read).toEqual(family);
  expect(read?.cats[0]?.kittens[0]).toBeInstanceOf(Cat);
});

test("what can't come back is refused", async () => {
  await expect(new Box().put("when", new Date())).rejects.toThrow("Date");
});

test("a type id belongs to one record", () => {
  const registry = new AdapterRegistry();
  registry.register(catAdapter);
  expect(() => registry.register({ ...catAdapter, record: Box })).toThrow("200");
});
