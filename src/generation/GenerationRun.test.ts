/*
 * Checks how a video's GenerationRun turns the server's answers into its state and failure text.
 * The status request is replaced by a mock, so each test decides what the server says, and the
 * session and balance are stubs. lookAgain is tested with one answer, follow with a series of
 * answers under fake timers.
 */
import { afterEach, expect, it, vi } from "vitest";
import { type GenerationStatus, getAimodelStatus } from "../api/generation";
import { GenerationRun } from "./GenerationRun";

vi.mock("../api/generation", async (original) => ({
  ...(await original<object>()),
  getAimodelStatus: vi.fn(),
}));
vi.mock("../api/Session", () => ({ session: { isAuthenticated: true, onPersonChange: () => {} } }));
vi.mock("../services/ownBalance", () => ({ ownBalance: { refresh: async () => {} } }));
afterEach(() => {
  vi.clearAllMocks();
  vi.useRealTimers();
});

const results = [{ url: "v.mp4" }];

it.each<[string, GenerationStatus, "done" | "failed", string]>([
  ["its address, whatever the status", { state: "running", results }, "done", ""],
  ["its address, in spite of an error", { state: "failed", results }, "done", ""],
  ["a failure", { state: "failed", results: [], errorMessage: "内容违规" }, "failed", "内容违规"],
  ["nothing yet", { state: "done", results: [] }, "failed", "视频仍在生成中，请稍后再试"],
])("takes a video's answer with %s", async (_, status, state, failure) => {
  vi.mocked(getAimodelStatus).mockResolvedValue(status);
  const run = new GenerationRun("video", "1");
  await run.lookAgain(new AbortController().signal);
  expect(run).toMatchObject({ state, failure });
});

/**
 * Queues one answer per question and returns the run as it stands after 20 seconds. Fake timers
 * must be on before the call.
 */
async function follow(answers: readonly GenerationStatus[]): Promise<GenerationRun> {
  for (const answer of answers) vi.mocked(getAimodelStatus).mockResolvedValueOnce(answer);
  const run = new GenerationRun("video", "1");
  // Not awaited, because the run moves on only while the next line advances the clock.
  void run.follow(new AbortController().signal);
  // A video is asked about every 5 seconds, so three questions take 15 seconds and fit in.
  await vi.advanceTimersByTimeAsync(20_000);
  return run;
}

it("waits for the address of a video that is done, but not for long", async () => {
  vi.useFakeTimers();
  const done = { state: "done", results: [] } as const;
  expect(await follow([done, { state: "done", results }])).toMatchObject({ state: "done" });
  const failure = "未获取到生成的视频，请稍后重试";
  expect(await follow([done, done, done])).toMatchObject({ failure, isRefunded: true });
});
