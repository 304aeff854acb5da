import { parentPort } from "node:worker_threads";
import { JOBS, type JobTypes } from "./jobs";

export interface Message {
  readonly name: keyof JobTypes;
  readonly order: never;
}

parentPort!.on("message", async ({ name, order }: Message) => {
  try {
    parentPort!.postMessage({ result: await JOBS[name](order) });
  } catch (error) {
    parentPort!.postMessage({ error: error instanceof Error ? error.message : String(error) });
  }
});
