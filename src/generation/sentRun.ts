import { observable } from "mobx";
import { isPassing } from "../api/ApiError";
import { type GenerationResult, getAimodelStatus } from "../api/generation";

/** What finds a run again: the number of its task or, until its answer has come, its key. */
export interface SentRun {
  readonly taskNumber?: string | undefined;
  readonly once?: string;
}

export interface Answer {
  readonly works: readonly GenerationResult[];
  /** Of a task that will bring them. */
  readonly taskNumber?: string | undefined;
}

export interface Look {
  readonly state: "running" | "done" | "failed";
  readonly run: SentRun;
}

/** What runs have answered since the app was opened, by their keys and the numbers of their tasks. */
const answers = observable.map<string, Promise<Answer>>();

export const noteAnswer = (run: string, answer: Promise<Answer>) => void answers.set(run, answer);

export const answerTo = ({ taskNumber, once = "" }: SentRun) => answers.get(taskNumber ?? once);

/** Tells whether a run has brought something. One that nobody knows of any more counts as failed. */
export async function lookAt(run: SentRun): Promise<Look> {
  try {
    const answer = await answerTo(run)?.catch(() => undefined);
    if (answer?.works.length) return { state: "done", run };
    const taskNumber = run.taskNumber ?? answer?.taskNumber;
    if (!taskNumber) return { state: "failed", run };
    const { state, results } = await getAimodelStatus(taskNumber);
    if (results.length > 0) return { state: "done", run };
    return { state: state === "running" ? state : "failed", run: { taskNumber } };
  } catch (failure) {
    return { state: isPassing(failure) ? "running" : "failed", run };
  }
}
