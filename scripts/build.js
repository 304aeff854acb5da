/*
 * Builds the app with Vite, but only if the sources, settings or `VITE_` variables differ from
 * those of the last build, which a stamp in `dist` records as a hash.
 */
import { createHash } from "node:crypto";
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { run } from "./setup.js";

const SOURCES = ["src", "public", "vite.config.ts", "server/privacyPolicy.ts", "package-lock.json"];
const PAGES_AND_SETTINGS = /\.html$|^\.env/;
const STAMP = join("dist", ".built-from");

export function build() {
  const wanted = fingerprint();
  if (existsSync(STAMP) && readFileSync(STAMP, "utf8") === wanted) return;
  if (!run("npx", ["vite", "build", "--logLevel", "error"]))
    throw new Error("The app could not be built.");
  // Written last, so that a failed build is tried again.
  writeFileSync(STAMP, wanted);
}

function fingerprint() {
  const paths = [...SOURCES, ...readdirSync(".").filter((name) => PAGES_AND_SETTINGS.test(name))];
  const variables = Object.entries(process.env)
    .filter(([name]) => name.startsWith("VITE_"))
    .map(([name, value]) => `${name}=${value}`);
  // Sorted, so that the order of files and variables doesn't matter.
  const facts = [...paths.flatMap(lastChanges), ...variables].toSorted();
  return createHash("sha256").update(facts.join("\n")).digest("hex");
}

/**
 * A deleted or renamed file changes the result too, as each path is part of it.
 */
function lastChanges(path) {
  const status = statSync(path);
  if (!status.isDirectory()) return [`${path} ${status.mtimeMs}`];
  return readdirSync(path).flatMap((name) => lastChanges(join(path, name)));
}
