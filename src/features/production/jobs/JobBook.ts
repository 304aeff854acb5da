import { GStorage } from "../../../storage/GStorage";
import { ownedKey } from "../../../storage/owned";
import type { Batch, Job } from "./Job";
import { placeOf } from "./Wish";

export class JobBook {
  readonly #key: string;

  constructor(scriptId: string, owner: string | undefined) {
    this.#key = ownedKey(`orders_${scriptId}`, owner);
  }

  read(): readonly Job[] {
    return GStorage.projects.get<Job[]>(this.#key, []);
  }

  find(key: string): Job | undefined {
    return this.read().find((job) => job.key === key);
  }

  /** An unfinished job for the same thing is usually continued, since the server may be working on it. */
  async add(
    wishes: readonly Pick<Job, "wish" | "agreed">[],
    batch?: Batch,
  ): Promise<readonly Job[]> {
    // A lane of its own, so that these jobs don't wait behind older ones.
    const lane = crypto.randomUUID();
    const fresh = wishes.map((each) => ({ ...each, key: crypto.randomUUID(), lane, batch }));
    const written = this.#change((jobs) => {
      const former = new Map(jobs.map((job) => [placeOf(job.wish), job]));
      const added = fresh.map((job) => {
        const place = placeOf(job.wish);
        const standing = former.get(place);
        former.delete(place);
        if (!standing || standing.isOver || hasMovedOn(standing, job)) return job;
        return {
          ...standing,
          ...(!standing.brief && { wish: job.wish, agreed: job.agreed, lane }),
          batch: batch ?? standing.batch,
          failure: undefined,
        };
      });
      const others = [...former.values()].map((job) =>
        batch && job.batch?.id === batch.id ? { ...job, batch: undefined } : job,
      );
      return [...others, ...added];
    });
    await written.catch(async (error) => {
      // Forgets the jobs that couldn't be stored.
      await GStorage.projects.refresh([this.#key]);
      throw error;
    });
    const places = new Set(wishes.map(({ wish }) => placeOf(wish)));
    return this.read().filter(({ wish }) => places.has(placeOf(wish)));
  }

  update(key: string, changes: Partial<Job>): Promise<void> {
    return this.#change((jobs) =>
      jobs.map((job) => (job.key === key ? { ...job, ...changes } : job)),
    );
  }

  remove(keys: readonly string[]): Promise<void> {
    return this.#change((jobs) => jobs.filter(({ key }) => !keys.includes(key)));
  }

  /** Jobs that have begun continue on their own, since the server may be working on them. */
  stop(batchId: string): Promise<void> {
    return this.#change((jobs) =>
      jobs.flatMap((job) => {
        if (job.batch?.id !== batchId) return [job];
        return job.brief || job.failure ? [{ ...job, batch: undefined }] : [];
      }),
    );
  }

  #change(edit: (jobs: readonly Job[]) => Job[]): Promise<void> {
    return GStorage.projects.change<Job[]>(this.#key, (jobs = []) => {
      const edited = edit(jobs);
      return edited.length > 0 ? edited : undefined;
    });
  }
}

/** Whether a job has failed and may now replace other things than before. */
const hasMovedOn = ({ failure, agreed }: Job, now: Pick<Job, "agreed">) =>
  failure !== undefined && String(agreed) !== String(now.agreed);
