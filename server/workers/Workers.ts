import { type ChildProcess, fork } from "node:child_process";
import { once } from "node:events";
import { availableParallelism, totalmem } from "node:os";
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
/** A worker holds a good deal of memory, and the next one needs a moment to begin. */
const IDLE_MS = 30_000;
/** What draws and films loses a little memory each time, and fails for good after a hundred jobs. */
const MOST_JOBS = 25;

/**
 * Do jobs in processes of their own, each one at a time: the server goes on answering, and all memory is free
 * again when they end.
 */
export class Workers<Table extends Jobs> {
  private readonly turns = new PQueue({ concurrency: mostWorkers() });
  private readonly present = new Set<ChildProcess>();
  private readonly idle = new Map<ChildProcess, NodeJS.Timeout>();
  private readonly done = new WeakMap<ChildProcess, number>();
  private isClosed = false;

  constructor(
    /** The file whose `JOBS` they do. */
    private readonly jobs: URL,
    /** What takes longer is broken off. */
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
    if (this.isClosed) throw new Error("The workers have gone home");
    const [worker = this.hire()] = this.idle.keys();
    this.wake(worker);
    const answer = await ask(worker, message, this.longestMs);
    const done = (this.done.get(worker) ?? 0) + 1;
    this.done.set(worker, done);
    const goHome = () => {
      // At once, so that nobody gives it a job while it ends.
      this.idle.delete(worker);
      worker.kill("SIGKILL");
    };
    const isBroken = "error" in answer && !answer.details.status;
    if (isBroken || done === MOST_JOBS) goHome();
    else this.idle.set(worker, setTimeout(goHome, IDLE_MS).unref());
    return answer;
  }

  private hire(): ChildProcess {
    // When the server restarts with its files, Node would have its workers report theirs to it.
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

/** Each may take up a processor, and a GB of memory. */
function mostWorkers(): number {
  const memory = Math.min(totalmem(), process.constrainedMemory() || Infinity);
  const most = Math.min(MOST_WORKERS, availableParallelism() - 1, Math.floor(memory / GB) - 1);
  return Math.max(1, most);
}
