import { existsSync, readdirSync, statSync } from "node:fs";
import { join } from "node:path";
import { run } from "./setup.js";

const SOURCES = ["src", "public", "index.html", "vite.config.ts", "package-lock.json", ".env"];

/** Builds the app, unless the last build is newer than everything it is made from. */
export function build() {
  const built = join("dist", "index.html");
  if (existsSync(built) && newest(SOURCES) < statSync(built).mtimeMs) return;
  if (!run("npx", ["vite", "build", "--logLevel", "warn"]))
    throw new Error("The app could not be built.");
}

function newest(paths) {
  return Math.max(...paths.map(lastChange));
}

function lastChange(path) {
  const status = statSync(path);
  if (!status.isDirectory()) return status.mtimeMs;
  const inside = readdirSync(path).map((name) => join(path, name));
  return Math.max(status.mtimeMs, ...inside.map(lastChange));
}
