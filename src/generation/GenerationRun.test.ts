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

it("waits a little for the address of a video that is done, and not until it has asked sixty times", async () => {
  vi.useFakeTimers();
  const done = { state: "done", results: [] } as const;
  const outcomeOf = async (...answers: GenerationStatus[]) => {
    for (const answer of answers) vi.mocked(getAimodelStatus).mockResolvedValueOnce(answer);
    const run = new GenerationRun("video", "1");
    void run.follow(new AbortController().signal);
    await vi.advanceTimersByTimeAsync(20_000);
    return run;
  };
  expect(await outcomeOf(done, { state: "done", results })).toMatchObject({ state: "done" });
  expect(await outcomeOf(done, done, done)).toMatchObject({
    failure: "未获取到生成的视频，请稍后重试",
    isRefunded: true,
  });
});
