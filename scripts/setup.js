/** Brings in what a fresh clone lacks. Runs before any package is there, so it uses only Node itself. */
import { spawnSync } from "node:child_process";
import { createHash } from "node:crypto";
import { accessSync, constants, existsSync, readFileSync, writeFileSync } from "node:fs";
import { delimiter, join } from "node:path";

const BROWSER_NAMES = ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable"];

export function run(command, args, options = {}) {
  const shell = process.platform === "win32";
  return spawnSync(command, args, { stdio: "inherit", shell, ...options }).status === 0;
}

/** Installs the packages when they are missing or no longer what the lock file says. */
export function installPackages() {
  const stamp = join("node_modules", ".installed-from");
  const wanted = createHash("sha256").update(readFileSync("package-lock.json")).digest("hex");
  if (existsSync(stamp) && readFileSync(stamp, "utf8") === wanted) return;
  if (!run("npm", ["ci"])) throw new Error("The packages could not be installed.");
  writeFileSync(stamp, wanted);
}

/** A browser for the tests: the one that CHROMIUM_PATH names, one on PATH, or a new one. */
export function installBrowser() {
  const present = process.env.CHROMIUM_PATH || BROWSER_NAMES.map(onPath).find(Boolean);
  if (present) return present;

  console.log("Installing Chromium for the browser tests");
  const mayUseApt = process.getuid?.() === 0 && onPath("apt-get");
  if (mayUseApt && run("apt-get", ["update"]))
    run("apt-get", ["install", "-y", "--no-install-recommends", "chromium", "fonts-noto-cjk"]);
  const installed = BROWSER_NAMES.map(onPath).find(Boolean);
  if (installed) return installed;

  if (!run("npx", ["playwright", "install", "chromium"]))
    throw new Error("No Chromium: install one, or name it in CHROMIUM_PATH.");
  return undefined;
}

function onPath(name) {
  const places = (process.env.PATH ?? "").split(delimiter).map((folder) => join(folder, name));
  return places.find(isExecutable);
}

function isExecutable(file) {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
