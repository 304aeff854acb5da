import { defineConfig } from "@playwright/test";
import { CHROMIUM, find, FIREFOX } from "./scripts/setup.js";

const { TEST_PORT: PORT = "8377", OWN_CALLS } = process.env;
const OUTPUT = "test-results/browser";
const firefoxPath = find(FIREFOX);

const chromium = {
  name: "chromium",
  use: { isMobile: true, launchOptions: { executablePath: find(CHROMIUM) } },
};

/** What depends on the browser most is tried in this one too, as people have it. */
const firefox = {
  name: "firefox",
  grep: /@firefox/,
  use: {
    browserName: "firefox",
    // Stock Firefox, driven by WebDriver BiDi. Playwright 1.65 and newer send it commands that 153 lacks.
    channel: "moz-firefox",
    launchOptions: { executablePath: firefoxPath },
  },
};

export default defineConfig({
  testDir: "e2e",
  outputDir: OUTPUT,
  fullyParallel: true,
  // These are about what only the local server has.
  grepInvert: OWN_CALLS === "off" ? /@own/ : undefined,
  // A busy machine can miss a moment. The report names what passed only at a second try.
  retries: 2,
  // For the tests with several people, each of whom signs in on a device of their own.
  timeout: 60_000,
  // What is right is there at once; this only gives a busy machine its time.
  expect: { timeout: 15_000 },
  reporter: [["list"], ["json"]],
  use: {
    baseURL: `http://127.0.0.1:${PORT}`,
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    locale: "zh-CN",
    screenshot: "only-on-failure",
    // One that takes over in the middle of a test hides from it what the page sends.
    serviceWorkers: "block",
  },
  projects: firefoxPath ? [chromium, firefox] : [chromium],
  webServer: {
    command: "node --import tsx server/main.ts",
    url: `http://127.0.0.1:${PORT}`,
    // In the folder that each run empties first, so that every one begins with the samples.
    env: { PORT, DATA_DIR: `${OUTPUT}/data`, DEV_CALLS: "on" },
  },
});
