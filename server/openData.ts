import Database from "better-sqlite3";
import { mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Step } from "./steps";

const DAMAGED = "无法读取，可能已损坏。移走或删除它，再次启动会从示例数据开始。";

const PROBLEMS: Record<string, string> = {
  SQLITE_BUSY: "正由另一个服务使用。请先停止它，再重新启动。",
  SQLITE_CORRUPT: DAMAGED,
  SQLITE_NOTADB: DAMAGED,
};

export function openData(dataDir: string, steps: readonly Step[]): Database.Database {
  mkdirSync(dataDir, { recursive: true, mode: 0o700 });
  const path = join(dataDir, "data.sqlite");
  return openFile(path, (db) => {
    const version = versionOf(db);
    if (version > steps.length) {
      const text = `数据文件 ${path} 来自更新的版本，当前版本无法读取。请更新后再启动，数据没有改动。`;
      throw new Error(text, { cause: `version ${version}` });
    }
    if (isEmpty(db)) db.pragma(`user_version = ${steps.length}`);
    else if (version < steps.length) carryOver(db, steps);
    db.pragma("journal_mode = WAL");
  });
}

function openFile(path: string, prepare: (db: Database.Database) => void): Database.Database {
  const db = new Database(path);
  try {
    prepare(db);
    return db;
  } catch (cause) {
    db.close();
    const problem = cause instanceof Database.SqliteError && PROBLEMS[cause.code];
    throw problem ? new Error(`数据文件 ${path} ${problem}`, { cause }) : cause;
  }
}

/** Runs all missing steps or none, and leaves a copy of the old data beside the file. */
function carryOver(db: Database.Database, steps: readonly Step[]): void {
  dropLog(db);
  // With foreign keys on, a step that rebuilds a table could delete the rows that refer to it.
  db.pragma("foreign_keys = OFF");
  db.transaction(() => {
    const version = versionOf(db);
    writeFileSync(db.name.replace(/\.sqlite$/, `-${version}.sqlite`), db.serialize());
    for (const step of steps.slice(version)) step(db);
    db.pragma(`user_version = ${steps.length}`);
  }).exclusive();
  db.pragma("foreign_keys = ON");
}

/**
 * Moves the write-ahead log into the database file. Fails while another server has the file open.
 */
const dropLog = (db: Database.Database) => void db.pragma("journal_mode = DELETE");

const versionOf = (db: Database.Database) => db.pragma("user_version", { simple: true }) as number;

const isEmpty = (db: Database.Database) =>
  db.prepare("SELECT count(*) FROM sqlite_schema").pluck().get() === 0;
