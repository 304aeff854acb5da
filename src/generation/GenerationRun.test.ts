import { afterEach, expect, it, vi } from "vitest";
import { type GenerationStatus, getAimodelStatus } from "../api/generation";
import { GenerationRun } from "./GenerationRun";

vi.mock("../api/generation", async (original) => ({
  ...(await original<object>()),
  getAimodelStatus: vi.fn(),
}));
afterEach(() => vi.clearAllMocks());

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
