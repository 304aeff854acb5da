import { defineConfig } from "@playwright/test";
import { CHROMIUM, find, FIREFOX } from "./scripts/setup.js";

const { TEST_PORT: PORT = "8377", OWN_CALLS } = process.env;
const OUTPUT = "test-results/browser";
const firefoxPath = find(FIREFOX);

const chromium = {
  name: "chromium",
  use: { isMobile: true, launchOptions: { executablePath: find(CHROMIUM) } },
};

/** Only the tests that depend most on the browser also run in Firefox. */
const firefox = {
  name: "firefox",
  grep: /@firefox/,
  use: {
    browserName: "firefox",
    // An unchanged Firefox, driven by WebDriver BiDi. Playwright 1.65 and newer send commands that Firefox
    // 153 lacks.
    channel: "moz-firefox",
    launchOptions: { executablePath: firefoxPath },
  },
};

export default defineConfig({
  testDir: "e2e",
  outputDir: OUTPUT,
  fullyParallel: true,
  // With `OWN_CALLS=off`, leaves out the tests of what only this server has.
  grepInvert: OWN_CALLS === "off" ? /@own/ : undefined,
  // A busy machine can miss a moment. The report names the tests that passed only when tried again.
  retries: 2,
  // Long enough for tests with several people, each of whom signs in on a device of their own.
  timeout: 60_000,
  // Expected things usually show at once. The long limit is for a busy machine.
  expect: { timeout: 15_000 },
  reporter: [["list"], ["json"]],
  use: {
    baseURL: `http://127.0.0.1:${PORT}`,
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    locale: "zh-CN",
    screenshot: "only-on-failure",
    // A service worker that takes over in the middle of a test would hide the page's requests from the test.
    serviceWorkers: "block",
  },
  projects: firefoxPath ? [chromium, firefox] : [chromium],
  webServer: {
    command: "node --import tsx server/main.ts",
    url: `http://127.0.0.1:${PORT}`,
    // The data lies in the folder that each run empties first, so that every run begins with the samples.
    env: { PORT, DATA_DIR: `${OUTPUT}/data`, DEV_CALLS: "on" },
  },
});
