import { makeAutoObservable, observableRef } from "mobx";
import { ApiError, NetworkError } from "../api/ApiError";
import { type GenerationResult, type GenerationStatus, getAimodelStatus } from "../api/generation";
import { ownerReturns } from "../api/ownerReturns";
import { pause } from "../kernel/pause";
import { networkReturns } from "../platform/networkReturns";
import { ownBalance } from "../services/ownBalance";
import type { WorkKind } from "./GenerationModel";
import { noteAnswer } from "./sentRun";

const PACE = {
  image: { pauseMs: 3000, overdue: "图片生成超失败", empty: "未获取到生成的图片，请稍后重试" },
  video: { pauseMs: 5000, overdue: "视频生成失败", empty: "未获取到生成的视频，请稍后重试" },
};
const MOST_QUESTIONS = 60;
/** A finished video may get its address a little later. */
const QUESTIONS_AFTER_END = 3;

export const UNEXPLAINED_FAILURE = "网络异常，生成失败";

const FINAL_STATUSES: readonly (number | undefined)[] = [403, 404];

/** Waits for the results of a task. The task goes on even if the page is closed. */
export class GenerationRun {
  state: "waiting" | "done" | "failed" = "waiting";
  results: readonly GenerationResult[] = [];
  failure = "";
  /** Whether the task has ended without a result, for which the server pays the points back. */
  isRefunded = false;
  /** Whether the server doesn't know the task. */
  isUnknown = false;

  constructor(
    readonly kind: WorkKind,
    readonly taskNumber: string,
  ) {
    makeAutoObservable(this, { results: observableRef });
  }

  /** Can be called again after a failure. */
  follow(signal: AbortSignal): Promise<void> {
    return this.watch(signal, () => this.ask(signal));
  }

  /** Asks once about a video, without a pause. */
  lookAgain(signal: AbortSignal): Promise<void> {
    return this.watch(signal, async () => {
      const { state, results, errorMessage } = await this.look(signal);
      if (results.length > 0) this.finish(results);
      else if (state === "failed") this.giveUp(errorMessage ?? UNEXPLAINED_FAILURE);
      else this.fail("视频仍在生成中，请稍后再试");
    });
  }

  private async watch(signal: AbortSignal, ask: () => Promise<void>): Promise<void> {
    this.state = "waiting";
    this.isRefunded = false;
    try {
      await ask();
    } catch (error) {
      if (signal.aborted) return;
      this.fail(error instanceof Error ? error.message : "网络出错");
      this.noteUnknown(error);
    }
  }

  private async ask(signal: AbortSignal): Promise<void> {
    const { pauseMs, overdue } = PACE[this.kind];
    let answersAfterEnd = 0;
    for (let question = 0; question < MOST_QUESTIONS; question++) {
      await pause(pauseMs, signal);
      await ownerReturns(signal);
      const status = await this.look(signal).catch(async (error) => {
        if (error instanceof ApiError && FINAL_STATUSES.includes(error.status)) throw error;
        // Waits for the network, so that a long time offline uses up only one of the `MOST_QUESTIONS`.
        if (error instanceof NetworkError) await networkReturns(signal);
      });
      signal.throwIfAborted();
      if (status?.state === "failed") return this.giveUp(status.errorMessage ?? "网络出错");
      if (status?.state !== "done") continue;
      const isSure = this.kind === "image" || ++answersAfterEnd === QUESTIONS_AFTER_END;
      if (isSure || status.results.length > 0) return this.finish(status.results);
    }
    this.fail(overdue);
  }

  private async look(signal: AbortSignal): Promise<GenerationStatus> {
    const status = await getAimodelStatus(this.taskNumber, signal);
    if (this.kind === "image") return status;
    if (status.results.length > 0) return { ...status, state: "done" };
    return status.errorMessage ? { ...status, state: "failed" } : status;
  }

  private finish(results: readonly GenerationResult[]): void {
    if (results.length === 0) return this.giveUp(PACE[this.kind].empty);
    noteAnswer(this.taskNumber, Promise.resolve({ works: results }));
    this.failure = "";
    this.results = results;
    this.state = "done";
  }

  private giveUp(text: string): void {
    this.fail(text);
    this.isRefunded = true;
    void ownBalance.refresh();
  }

  private noteUnknown(error: unknown): void {
    this.isUnknown = error instanceof ApiError && error.status === 404;
  }

  private fail(text: string): void {
    this.failure = text;
    this.state = "failed";
  }
}
