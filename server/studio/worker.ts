/*
 * Runs the named job for each message from the parent thread, and posts back either its result or
 * only the text of its error.
 */
import { parentPort } from "node:worker_threads";
import { JOBS, type JobTypes } from "./jobs";

export interface Message {
  readonly name: keyof JobTypes;
  readonly job: never;
}

parentPort!.on("message", (message: Message) => void answer(message));

async function answer({ name, job }: Message): Promise<void> {
  try {
    parentPort!.postMessage({ result: await JOBS[name](job) });
  } catch (error) {
    parentPort!.postMessage({ error: error instanceof Error ? error.message : String(error) });
  }
}
