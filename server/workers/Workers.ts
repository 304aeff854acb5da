import { type ChildProcess, fork } from "node:child_process";
import { once } from "node:events";
import { availableParallelism, totalmem } from "node:os";
import { setImmediate as othersFirst } from "node:timers/promises";
import { fileURLToPath } from "node:url";
import PQueue from "p-queue";
import { Refusal } from "../Refusal";

type Jobs = Record<string, (job: never) => unknown>;
type Result<Job extends Jobs[string]> = Awaited<ReturnType<Job>>;

type Answer =
  | { readonly result: unknown }
  | { readonly error: Error; readonly details: Partial<Refusal> };

const WORKER = fileURLToPath(new URL("./worker.js", import.meta.url));
const MOST_WORKERS = 4;
const GB = 1e9;
/** How long a worker waits for its next job. It holds much memory, but a new one takes a moment to start. */
const IDLE_MS = 30_000;
/** A worker ends after this many jobs, as the video converter fails after some dozens. */
const MOST_JOBS = 25;

/** Runs jobs in child processes, so that the server goes on answering meanwhile. */
export class Workers<Table extends Jobs> {
  private readonly turns = new PQueue({ concurrency: mostWorkers() });
  /** Sending large pictures holds up the server, so it answers waiting requests before each job. */
  private readonly sendings = new PQueue({ concurrency: 1 });
  private readonly present = new Set<ChildProcess>();
  private readonly idle = new Map<ChildProcess, NodeJS.Timeout>();
  private readonly done = new WeakMap<ChildProcess, number>();
  private isClosed = false;

  constructor(
    /** The file that exports the jobs' functions as `JOBS`. */
    private readonly jobs: URL,
    /** A job that takes longer fails. */
    private readonly longestMs: number,
  ) {}

  async work<Name extends keyof Table>(
    name: Name,
    job: Parameters<Table[Name]>[0],
  ): Promise<Result<Table[Name]>> {
    const answer = (await this.turns.add(() => this.assign({ name, job }))) as Answer;
    if ("result" in answer) return answer.result as Result<Table[Name]>;
    const { error, details } = answer;
    throw details.status
      ? new Refusal(details.status, error.message, details.code, details.details)
      : error;
  }

  async close(): Promise<void> {
    this.isClosed = true;
    await Promise.all(
      [...this.present].map((worker) => {
        worker.kill("SIGKILL");
        return once(worker, "exit");
      }),
    );
  }

  private async assign(message: object): Promise<Answer> {
    await this.sendings.add(() => othersFirst());
    if (this.isClosed) throw new Error("The workers have gone home");
    const [worker = this.hire()] = this.idle.keys();
    this.wake(worker);
    const answer = await ask(worker, message, this.longestMs);
    const done = (this.done.get(worker) ?? 0) + 1;
    this.done.set(worker, done);
    const goHome = () => {
      // Removes the worker at once, so that it gets no job while it ends.
      this.idle.delete(worker);
      worker.kill("SIGKILL");
    };
    const isBroken = "error" in answer && !answer.details.status;
    if (isBroken || done === MOST_JOBS) goHome();
    else this.idle.set(worker, setTimeout(goHome, IDLE_MS).unref());
    return answer;
  }

  private hire(): ChildProcess {
    // Node sets this variable in watch mode. It would make a worker send file names, which the server would
    // take for the answer to a job.
    const { WATCH_REPORT_DEPENDENCIES: _, ...env } = process.env;
    const worker = fork(WORKER, [this.jobs.href], {
      execArgv: ["--expose-gc"],
      env,
      serialization: "advanced",
    });
    const leave = () => {
      this.present.delete(worker);
      this.wake(worker);
    };
    this.present.add(worker);
    return worker.once("exit", leave).on("error", leave);
  }

  private wake(worker: ChildProcess): void {
    clearTimeout(this.idle.get(worker));
    this.idle.delete(worker);
  }
}

async function ask(worker: ChildProcess, message: object, longestMs: number): Promise<Answer> {
  const over = new AbortController();
  const late = AbortSignal.timeout(longestMs);
  const signal = AbortSignal.any([over.signal, late]);
  const ended = once(worker, "exit", { signal }).then(() => {
    throw new Error("The worker has ended");
  });
  try {
    worker.send(message);
    const [answer] = await Promise.race([once(worker, "message", { signal }), ended]);
    return answer;
  } catch (error) {
    worker.kill("SIGKILL");
    throw late.aborted ? new Refusal(422, "内容太多，没能按时完成。请分几次来") : error;
  } finally {
    over.abort();
  }
}

/** Each worker may take up a processor and a GB of memory. */
function mostWorkers(): number {
  const memory = Math.min(totalmem(), process.constrainedMemory() || Infinity);
  const most = Math.min(MOST_WORKERS, availableParallelism() - 1, Math.floor(memory / GB) - 1);
  return Math.max(1, most);
}
