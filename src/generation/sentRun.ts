import { observable } from "mobx";
import { isPassing } from "../api/ApiError";
import { type GenerationResult, getAimodelStatus } from "../api/generation";

/** Identifies a run by its task's number or, until that is known, by the key of its request. */
export interface SentRun {
  readonly taskNumber?: string | undefined;
  readonly once?: string;
}

export interface Answer {
  readonly works: readonly GenerationResult[];
  readonly taskNumber?: string | undefined;
}

export interface RunCheck {
  readonly state: "running" | "done" | "failed";
  readonly run: SentRun;
}

/** Answers to runs, by the keys of their requests or the numbers of their tasks. */
const answers = observable.map<string, Promise<Answer>>();

export const noteAnswer = (run: string, answer: Promise<Answer>) => void answers.set(run, answer);

export const answerTo = ({ taskNumber, once = "" }: SentRun) => answers.get(taskNumber ?? once);

/** If the status of the run's task can't be loaded for now, the run counts as running. */
export async function checkRun(run: SentRun): Promise<RunCheck> {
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
