/** Also runs before the packages are installed, so this file imports only from Node itself. */
import { spawnSync } from "node:child_process";
import { createHash } from "node:crypto";
import { accessSync, constants, existsSync, readFileSync, writeFileSync } from "node:fs";
import { delimiter, join } from "node:path";

/**
 * `named` goes before the search for `commands`; `packages` are for `apt-get`.
 */
export const CHROMIUM = {
  named: process.env.CHROMIUM_PATH,
  commands: ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable"],
  packages: ["chromium", "fonts-noto-cjk"],
};
export const FIREFOX = {
  named: process.env.FIREFOX_PATH,
  commands: ["firefox-esr", "firefox"],
  // Firefox plays H.264 with the system's decoder.
  packages: ["firefox-esr", "libavcodec-extra"],
};

/**
 * On Windows, `npm` and `npx` are command scripts, which need a shell. A command that can't start
 * has the status `null`, so it counts as failed.
 */
export function run(command, args, options = {}) {
  const shell = process.platform === "win32";
  return spawnSync(command, args, { stdio: "inherit", shell, ...options }).status === 0;
}

export function installPackages() {
  const stamp = join("node_modules", ".installed-from");
  // Native packages fit one Node ABI, system and processor, so a change of any of these installs
  // again, even with the same lock file.
  const builtFor = [process.versions.modules, process.platform, process.arch].join(" ");
  const lock = readFileSync("package-lock.json");
  const wanted = createHash("sha256").update(lock).update(builtFor).digest("hex");
  if (existsSync(stamp) && readFileSync(stamp, "utf8") === wanted) return;
  // Warnings about packages would bury the address that `npm start` prints in the end.
  if (!run("npm", ["ci", "--loglevel=error", "--no-audit", "--no-fund"]))
    throw new Error("The packages could not be installed.");
  // `npm ci` deletes `node_modules` first, and the old stamp with it, so a failed install leaves
  // none behind.
  writeFileSync(stamp, wanted);
}

/** Gives `undefined` for the browser that Playwright itself has installed. */
export function installChromium() {
  const path = findOrInstall(CHROMIUM);
  if (!path && !run("npx", ["playwright", "install", "chromium"]))
    throw new Error("No Chromium: install one, or name it in CHROMIUM_PATH.");
  return path;
}

/**
 * Unlike Chromium, a missing Firefox only warns, and the caller gets `undefined`.
 */
export function installFirefox() {
  const path = findOrInstall(FIREFOX);
  if (!path) console.warn("No Firefox: its tests are left out. FIREFOX_PATH may name one.");
  return path;
}

/**
 * A named path is taken without a check. Otherwise the order of `commands` decides, not that of
 * `PATH`: `firefox-esr` wins over `firefox` even from a later folder.
 */
export const find = ({ named, commands }) => named || commands.map(onPath).find(Boolean);

function findOrInstall(browser) {
  const { packages } = browser;
  const present = find(browser);
  if (present) return present;

  // Windows has no `getuid`, so the comparison with 0 fails there.
  const mayUseApt = process.getuid?.() === 0 && onPath("apt-get");
  if (!mayUseApt) return undefined;
  console.log(`Installing ${packages[0]} for the browser tests`);
  if (run("apt-get", ["update"]))
    run("apt-get", ["install", "-y", "--no-install-recommends", ...packages]);
  // Searching again shows whether the install worked, whatever `apt-get` returned.
  return find(browser);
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
