/*
 * Runs the type check, lint, format check, unit tests, build and browser tests in turn, and sets
 * the exit code from their total. A failed step doesn't stop the later ones, except that the
 * browser tests need the build. `check` counts a step as one result, while `count` adds the
 * numbers from a runner's JSON report.
 */
import { mkdirSync, readFileSync, rmSync } from "node:fs";
import { build } from "./build.js";
import { installChromium, installFirefox, installPackages, run } from "./setup.js";

const RESULTS = "test-results";
const UNIT = `${RESULTS}/unit.json`;
const BROWSER = `${RESULTS}/browser.json`;

installPackages();
installChromium();
installFirefox();
// Removes old reports, so that `count` can't read one from an earlier run.
rmSync(RESULTS, { recursive: true, force: true });
mkdirSync(RESULTS);

const total = { passed: 0, failed: 0 };
let secondTries = 0;

check("types", () => run("npx", ["tsc"]));
check("lint", () => run("npx", ["oxlint", "--report-unused-disable-directives"]));
check("format", () => run("npx", ["oxfmt", "--check"]));

run("npx", ["vitest", "run", "--reporter=default", "--reporter=json", `--outputFile.json=${UNIT}`]);
count("unit tests", UNIT, (report) => [report.numPassedTests, report.numFailedTests]);

const isBuilt = check("build", () => {
  // `build` throws when it fails and otherwise returns nothing, so `check` needs this `true`.
  build();
  return true;
});
if (isBuilt) {
  run("npx", ["playwright", "test"], {
    env: { ...process.env, PLAYWRIGHT_JSON_OUTPUT_NAME: BROWSER },
  });
  count("browser tests", BROWSER, ({ stats }) => {
    // Tests that passed on a retry count as passed: 40 expected, 2 flaky and 1 unexpected give 42
    // passed and 1 failed.
    secondTries = stats.flaky;
    return [stats.expected + stats.flaky, stats.unexpected];
  });
}

const retried = secondTries > 0 ? ` (${secondTries} only when tried again)` : "";
console.log(`\n${total.passed} passed${retried}, ${total.failed} failed`);
process.exitCode = total.failed > 0 ? 1 : 0;

function check(name, work) {
  console.log(`\n> ${name}`);
  let passed = false;
  try {
    passed = work();
  } catch (error) {
    console.error(error);
  }
  total[passed ? "passed" : "failed"]++;
  return passed;
}

/** A runner that ran nothing, or left no report, counts as one failure. */
function count(name, file, read) {
  let passed = 0;
  let failed = 0;
  try {
    [passed, failed] = read(JSON.parse(readFileSync(file, "utf8")));
  } catch {
    console.error(`The ${name} left no report.`);
  }
  total.passed += passed;
  total.failed += passed + failed > 0 ? failed : 1;
}
