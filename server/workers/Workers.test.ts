/*
 * Tests the pool with real child processes that run the jobs of `testJobs`. The process id that
 * "tell" returns shows whether two jobs went to the same worker. Most tests put their pool into
 * one shared variable, so that it is closed after each of them.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { afterEach, expect, it, vi } from "vitest";
import type { JOBS } from "./testJobs";
import { Workers } from "./Workers";

const jobs = new URL("./testJobs.ts", import.meta.url);

let workers: Workers<typeof JOBS>;
afterEach(async () => {
  vi.useRealTimers();
  // The last test sets no pool here, so the variable is still undefined when that test runs alone.
  await workers?.close();
});

const LONG_MS = 60_000;

const isAlive = (pid: number) => {
  try {
    // Signal 0 reaches nobody: it only checks that the process exists, and throws if not.
    return process.kill(pid, 0);
  } catch {
    return false;
  }
};

it("keeps a worker for the next job in spite of signals, and gives no job to one that is ending", async () => {
  // Fakes just the timers behind the idle time. The pool also awaits `setImmediate` before each
  // job, which must stay real.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  workers = new Workers(jobs, LONG_MS);
  const first = await workers.work("tell", undefined);
  process.kill(first, "SIGINT");
  process.kill(first, "SIGTERM");
  expect(await workers.work("tell", undefined)).toBe(first);

  vi.advanceTimersByTime(LONG_MS);
  expect(await workers.work("tell", undefined)).not.toBe(first);
  expect(isAlive(first)).toBe(false);
});

it("ends a worker after many jobs, before the video converter fails", async () => {
  workers = new Workers(jobs, LONG_MS);
  const pids = new Set<number>();
  // The first worker leaves after 25 jobs, and the second does the other 15.
  for (let job = 0; job < 40; job++) pids.add(await workers.work("tell", undefined));
  expect(pids.size).toBe(2);
});

it("tells why a job wasn't done, and goes on with the next", async () => {
  workers = new Workers(jobs, LONG_MS);
  const refusal = { status: 422, message: "看不懂", code: "unclear", details: { word: "甲" } };
  await expect(workers.work("refuse", undefined)).rejects.toMatchObject(refusal);
  await expect(workers.work("end", undefined)).rejects.toThrow("has ended");
  expect(await workers.work("tell", undefined)).toBeGreaterThan(0);
});

it("breaks off a job that takes too long", async () => {
  workers = new Workers(jobs, 500);
  await expect(workers.work("hang", undefined)).rejects.toThrow("没能按时完成");
});

it("ends with the server, also in the middle of a job that never ends", async () => {
  const script = `
    import { Workers } from ${JSON.stringify(new URL("./Workers.ts", import.meta.url).href)};
    const workers = new Workers(new URL(${JSON.stringify(jobs.href)}), 60_000);
    console.log(await workers.work("tell"));
    workers.work("hang");`;
  const options = ["--import", "tsx", "--input-type=module", "--eval", script];
  const server = spawn(process.execPath, options, { stdio: ["ignore", "pipe", "inherit"] });
  // The first output proves that a worker has started and answered.
  await once(server.stdout, "data");
  // SIGKILL leaves the server no chance to clean up, so the worker must notice by itself.
  server.kill("SIGKILL");
  // The worker shares the server's output, which closes only when both have ended.
  await once(server.stdout, "close");
});
