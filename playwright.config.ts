import { defineConfig } from "@playwright/test";

const PORT = process.env.TEST_PORT ?? "8377";

export default defineConfig({
  testDir: "e2e",
  outputDir: "test-results/browser",
  fullyParallel: true,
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
    isMobile: true,
    hasTouch: true,
    locale: "zh-CN",
    screenshot: "only-on-failure",
    launchOptions: { executablePath: process.env.CHROMIUM_PATH },
  },
  webServer: {
    command: "node --import tsx server/main.ts",
    url: `http://127.0.0.1:${PORT}`,
    env: { PORT, DATA_DIR: "test-results/data", DEV_CALLS: "on" },
  },
});
