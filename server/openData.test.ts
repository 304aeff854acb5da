import Database from "better-sqlite3";
import { cpSync, mkdtempSync, readdirSync, readFileSync, renameSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { beforeEach, expect, it } from "vitest";
import { createServer } from "./createServer";
import { STEPS } from "./steps";
import { openStore, type Store } from "./store";
import { testClient } from "./testClient";

let dataDir: string;
beforeEach(() => {
  dataDir = mkdtempSync(join(tmpdir(), "data-"));
  return () => rmSync(dataDir, { recursive: true });
});

const step = (sql: string) => (db: Database.Database) => db.exec(sql);

const NOTE = { id: "1", text: "别忘了伞" };

/** What lies in the folder, as it is after a server was killed: the log still holds the last changes. */
function leaveFormerFile(name: string): void {
  const running = mkdtempSync(join(tmpdir(), "running-"));
  const db = new Database(join(running, name));
  db.pragma("journal_mode = WAL");
  db.exec(readFileSync(new URL("formerData.sql", import.meta.url), "utf8"));
  cpSync(running, dataDir, { recursive: true });
  db.close();
  rmSync(running, { recursive: true });
}

it.each(["store.sqlite", "store-3.sqlite", "store-5.sqlite"])(
  "takes along what people had in %s, and puts no samples beside it",
  async (name) => {
    leaveFormerFile(name);
    const server = createServer({ dataDir });
    const { get, post } = testClient(server);
    const login = { phone: "13812345678", password: "abcd1234" };
    const { data: token } = await post("/api/v2/login/password", login);
    const posts = await post("/api/v1/newPost/tag/post/list", { tag_id: 0, page: 1, page_size: 9 });
    const script = await get("/api/v1/projects/rain/full", token);
    await server.close();

    expect(posts.data.items).toMatchObject([{ title: "晚霞", description: "昨天拍的" }]);
    expect(script.data).toMatchObject({
      project: { title: "雨夜", revision: 1 },
      episodes: [{ title: "第一集", scenes: [{ location: "码头" }] }],
    });
  },
);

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
  expect(wordsIn(openStore(dataDir, steps))).toBe("别忘了伞！");
  renameSync(join(dataDir, `data-${STEPS.length}.sqlite`), join(dataDir, "data.sqlite"));
  expect(wordsIn(openStore(dataDir))).toBe("别忘了伞");
});

it("forgets what earlier versions had read from people's photos", () => {
  const look = { hair: "#2b2b2b" };
  const made = [
    { id: "photo", width: 64, cast: [look] },
    { id: "portrait", width: 64, cast: [look], recipe: { sources: [{ look }] } },
    { id: "words", width: 64, cast: [look], recipe: { sources: [{ name: "小渔" }] } },
  ];
  const former = openStore(dataDir, STEPS.slice(0, 1));
  for (const each of made) former.collection("made").put(each);
  former.close();

  const store = openStore(dataDir);
  const bare = made.slice(0, 2).map(({ id, width }) => ({ id, width }));
  expect(store.collection("made").all()).toEqual([...bare, made[2]]);
  store.close();
});

it("leaves the data as it was when a step fails", () => {
  const store = openStore(dataDir);
  store.collection("notes").put(NOTE);
  store.close();

  const flawed = step("DELETE FROM documents; DELETE FROM missing");
  expect(() => openStore(dataDir, [...STEPS, flawed])).toThrow("no such table");
  const again = openStore(dataDir);
  expect(again.collection("notes").all()).toEqual([NOTE]);
  again.close();
});

it("refuses data of a newer version, and leaves it as it is", () => {
  openStore(dataDir, [...STEPS, step("")]).close();
  const files = () => readdirSync(dataDir).map((name) => [name, readFileSync(join(dataDir, name))]);
  const before = files();
  expect(() => openStore(dataDir)).toThrow("来自更新的版本");
  expect(files()).toEqual(before);
});

it("changes nothing under a server that still runs", () => {
  const running = openStore(dataDir);
  expect(() => openStore(dataDir, [...STEPS, step("")])).toThrow("正由另一个服务使用");
  running.collection("notes").put(NOTE);
  running.close();
});
