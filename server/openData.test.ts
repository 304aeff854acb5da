/*
 * Checks how `openStore` brings stored data up to date: steps run once, a failed step changes
 * nothing, and data that it can't or mustn't open is refused. Each test works in a temporary
 * folder of its own.
 */
import Database from "better-sqlite3";
import { mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { beforeEach, expect, it } from "vitest";
import { STEPS } from "./steps";
import { openStore, type Store } from "./store";

let dataDir: string;
beforeEach(() => {
  dataDir = mkdtempSync(join(tmpdir(), "data-"));
  // Vitest runs a function returned from `beforeEach` after the test.
  return () => rmSync(dataDir, { recursive: true });
});

const step = (sql: string) => (db: Database.Database) => db.exec(sql);

const NOTE = { id: "1", text: "别忘了伞" };

it("takes each step once, and leaves a copy of what was there before", () => {
  const wordsIn = (store: Store) => {
    const [note] = store.collection<typeof NOTE>("notes").all();
    store.close();
    return note?.text;
  };
  const store = openStore(dataDir);
  store.collection("notes").put(NOTE);
  store.close();

  const emphasis = "UPDATE documents SET body = json_set(body, '$.text', body ->> 'text' || '！')";
  const steps = [...STEPS, step(emphasis)];
  expect(wordsIn(openStore(dataDir, steps))).toBe("别忘了伞！");
  // Opened again with the same steps: a repeated step would give "别忘了伞！！".
  expect(wordsIn(openStore(dataDir, steps))).toBe("别忘了伞！");
  // The copy is named after the number of steps its data had taken. Put back in place, it must
  // open with those steps alone and lack the added "！".
  renameSync(join(dataDir, `data-${STEPS.length}.sqlite`), join(dataDir, "data.sqlite"));
  expect(wordsIn(openStore(dataDir))).toBe("别忘了伞");
});

it("leaves the data as it was when a step fails", () => {
  const store = openStore(dataDir);
  store.collection("notes").put(NOTE);
  store.close();

  // The first statement succeeds, so the note survives only if the whole step is rolled back.
  const flawed = step("DELETE FROM documents; DELETE FROM missing");
  expect(() => openStore(dataDir, [...STEPS, flawed])).toThrow("no such table");
  const again = openStore(dataDir);
  expect(again.collection("notes").all()).toEqual([NOTE]);
  again.close();
});

it("refuses data of a newer version, and leaves it as it is", () => {
  // An empty step alters no documents but still counts as one more step.
  openStore(dataDir, [...STEPS, step("")]).close();
  // Compares names and bytes, so that a stray copy would show as well.
  const files = () => readdirSync(dataDir).map((name) => [name, readFileSync(join(dataDir, name))]);
  const before = files();
  expect(() => openStore(dataDir)).toThrow("来自更新的版本");
  expect(files()).toEqual(before);
});

it("refuses a folder in which it can't write", () => {
  const file = join(dataDir, "file");
  writeFileSync(file, "");
  // No folder can be made below a plain file, whatever rights the user has.
  expect(() => openStore(join(file, "data"))).toThrow("无法写入数据文件夹");
});

it("changes nothing under a server that still runs", () => {
  const running = openStore(dataDir);
  expect(() => openStore(dataDir, [...STEPS, step("")])).toThrow("正由另一个服务使用");
  // The refusal must leave the first store usable.
  running.collection("notes").put(NOTE);
  running.close();
});
