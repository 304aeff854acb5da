/*
 * Spreads picture and film jobs over a few worker threads. The public methods other than close
 * queue a job and give a promise. The job goes to a resting worker, or to a new one while there is
 * room, and otherwise waits. A worker does one job at a time, and its answer settles the promise
 * and frees it for the next.
 */
import { availableParallelism } from "node:os";
import { Worker } from "node:worker_threads";
import type { Size } from "../media/svg";
import { FRAMES_PER_SECOND, PART } from "./pace";
import type { FilmJob, JobTypes, Picture, PictureJob, Print } from "./jobs";

interface WaitingJob {
  readonly name: keyof JobTypes;
  readonly job: object;
  readonly resolve: (result: never) => void;
  readonly reject: (error: Error) => void;
}

const MOST_WORKERS = 4;
/** A worker holds a good deal of memory. */
const IDLE_MS = 30_000;

/** Paints and films in threads of its own, so that the server goes on answering. */
export class Studio {
  private readonly waiting: WaitingJob[] = [];
  private readonly workers = new Set<Worker>();
  private readonly idle = new Map<Worker, NodeJS.Timeout>();
  /**
   * One core is left for the server, yet there is at least one worker: 8 cores give 4, 3 give 2,
   * and 1 gives 1.
   */
  private readonly most = Math.max(1, Math.min(MOST_WORKERS, availableParallelism() - 1));

  paint(job: PictureJob): Promise<Picture> {
    return this.work("paint", job);
  }

  repaint(job: JobTypes["repaint"]["job"]): Promise<Print> {
    return this.work("repaint", job);
  }

  async film(job: FilmJob, voice?: Uint8Array): Promise<Uint8Array> {
    const count = Math.ceil((job.seconds * FRAMES_PER_SECOND) / PART);
    // The parts may finish in any order, but Promise.all keeps them in the order of the film for
    // the cut.
    const parts = await Promise.all(
      Array.from({ length: count }, (_, part) => this.work("shoot", { ...job, part })),
    );
    return this.work("cut", { ...job, parts, voice });
  }

  /** The first frame of a film. */
  cover(job: FilmJob): Promise<Uint8Array> {
    return this.work("cover", job);
  }

  /** A copy of the picture with this width; none if it isn't wider, or can't be read. */
  narrow(picture: Uint8Array, width: number): Promise<Uint8Array | undefined> {
    return this.work("narrow", { picture, width });
  }

  measure(picture: Uint8Array): Promise<Size> {
    return this.work("measure", picture);
  }

  join(job: JobTypes["join"]["job"]): Promise<Uint8Array> {
    return this.work("join", job);
  }

  async close(): Promise<void> {
    // The queue is emptied first, so that the workers' exits below find nothing to assign and hire
    // no replacements.
    for (const { reject } of this.waiting.splice(0)) reject(new Error("The studio is closed"));
    for (const timer of this.idle.values()) clearTimeout(timer);
    await Promise.all([...this.workers].map((worker) => worker.terminate()));
  }

  private work<Name extends keyof JobTypes>(
    name: Name,
    job: JobTypes[Name]["job"],
  ): Promise<JobTypes[Name]["result"]> {
    return new Promise((resolve, reject) => {
      this.waiting.push({ name, job, resolve, reject });
      this.assign();
    });
  }

  /**
   * Hands out at most one job, so it must run after each event that may let one start: a new job,
   * a finished one, an ended worker.
   */
  private assign(): void {
    if (this.waiting.length === 0) return;
    const [free] = this.idle.keys();
    if (!free && this.workers.size >= this.most) return;
    const worker = free ?? this.hire();
    clearTimeout(this.idle.get(worker));
    this.idle.delete(worker);
    this.give(worker, this.waiting.shift()!);
  }

  private hire(): Worker {
    const worker = new Worker(new URL("./worker.js", import.meta.url));
    this.workers.add(worker);
    worker.once("exit", () => {
      this.workers.delete(worker);
      clearTimeout(this.idle.get(worker));
      this.idle.delete(worker);
      this.assign();
    });
    return worker;
  }

  private give(worker: Worker, { name, job, resolve, reject }: WaitingJob): void {
    const end = () => {
      // Only this job's exit listener goes. The one from hire must stay, as it takes an ended
      // worker out of the set.
      worker.removeAllListeners("message").removeAllListeners("error").off("exit", fail);
    };
    const fail = () => {
      end();
      reject(new Error("The worker has ended"));
    };
    worker
      .on("message", ({ error, result }: { error?: string; result: never }) => {
        end();
        if (error === undefined) resolve(result);
        else reject(new Error(error));
        this.idle.set(worker, setTimeout(() => void worker.terminate(), IDLE_MS).unref());
        this.assign();
      })
      .on("error", (error) => {
        // The worker isn't put among the idle here: an uncaught error ends its thread, and the
        // exit listener from hire then starts the next job.
        end();
        reject(error instanceof Error ? error : new Error(String(error)));
      })
      .once("exit", fail);
    worker.postMessage({ name, job });
  }
}
