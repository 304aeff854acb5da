import Database from "better-sqlite3";
import { accessSync, constants, existsSync, mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { isFull } from "./Refusal";
import type { Step } from "./steps";

const FILE = "data.sqlite";

const DAMAGED = "无法读取，可能已损坏。移走或删除它，再次启动会从示例数据开始。";

const PROBLEMS: Record<string, string> = {
  SQLITE_BUSY: "正由另一个服务使用。请先停止它，再重新启动。",
  SQLITE_CORRUPT: DAMAGED,
  SQLITE_NOTADB: DAMAGED,
};

export function openData(dataDir: string, steps: readonly Step[]): Database.Database {
  makeWritable(dataDir);
  const path = join(dataDir, FILE);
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

/** SQLite also opens a file that it can only read, and each call would then fail. */
function makeWritable(dataDir: string): void {
  try {
    mkdirSync(dataDir, { recursive: true, mode: 0o700 });
    const places = ["", FILE, `${FILE}-wal`, `${FILE}-shm`, "storage"];
    for (const path of places.map((name) => join(dataDir, name)))
      if (existsSync(path)) accessSync(path, constants.W_OK);
  } catch (cause) {
    const text = `无法写入数据文件夹 ${dataDir}。请检查它的权限，或用 DATA_DIR 换一个文件夹。`;
    throw new Error(text, { cause });
  }
}

function openFile(
  path: string,
  prepare: (db: Database.Database) => void,
  isAlone = false,
): Database.Database {
  const db = new Database(path);
  try {
    if (isAlone) db.pragma("locking_mode = EXCLUSIVE");
    prepare(db);
    return db;
  } catch (cause) {
    db.close();
    // On a full disk, SQLite can't share the file with other processes, but can still read it.
    if (isFull(cause) && !isAlone) return openFile(path, prepare, true);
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
