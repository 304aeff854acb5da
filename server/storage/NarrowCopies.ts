import { buffer } from "node:stream/consumers";
import PQueue from "p-queue";
import type { Size } from "../media/svg";
import { Workers } from "../workers/Workers";
import type { JOBS } from "./copyJobs";
import type { ObjectStorage } from "./ObjectStorage";

const DRAWABLE = /^image\/(jpeg|png|webp)$/;
/** The app sends pictures of at most 10 MB. A copy takes several times the picture's size in memory. */
const LARGEST_PICTURE = 50 * 1024 * 1024;
const MOST_BYTES = 64 * 1024 * 1024;
const MOST_COPIES = 10_000;
/** Pictures have copies of these widths only, so that nobody can ask for thousands. */
const WIDTHS = [160, 320, 480, 640, 800, 960, 1280, 1920];
/** Honest pictures take less than a second. The rest is for a worker to start on a busy machine. */
const LONGEST_MS = 10_000;

type Copy = Uint8Array | undefined;
/** A copy, or the shape of a picture. */
type Made = Copy | number;

export class NarrowCopies {
  private readonly workers = new Workers<typeof JOBS>(
    new URL("./copyJobs.ts", import.meta.url),
    LONGEST_MS,
  );
  /** A queue for each owner, so that nobody waits for the pictures of somebody else. */
  private readonly turns = new Map<string, PQueue>();
  private readonly underWay = new Map<string, Promise<Made>>();
  /** The copies and shapes in memory, with the last used one at the end. */
  private readonly kept = new Map<string, Made>();
  private keptBytes = 0;

  constructor(private readonly storage: ObjectStorage) {}

  /** A copy that is large enough to fill the place. `undefined` if the picture itself is to be sent. */
  async of(key: string, place: Size): Promise<Copy> {
    const { type, size, etag } = this.storage.get(key);
    if (!DRAWABLE.test(type) || size > LARGEST_PICTURE) return undefined;
    const name = `${key} ${etag}`;
    const shape = await this.once(name, key, (picture) => this.workers.work("shape", picture));
    if (typeof shape !== "number") return undefined;
    const needed = Math.max(place.width, place.height * shape);
    const width = WIDTHS.find((each) => each >= needed);
    if (!width) return undefined;
    const narrow = (picture: Uint8Array) => this.workers.work("narrow", { picture, width });
    return (await this.once(`${name} ${width}`, key, narrow)) as Copy;
  }

  close(): Promise<void> {
    for (const turns of this.turns.values()) turns.clear();
    return this.workers.close();
  }

  /** Makes something from a picture, unless that was done or is under way. Gives nothing if it takes too long. */
  private async once(
    name: string,
    key: string,
    make: (picture: Uint8Array) => Promise<Made>,
  ): Promise<Made> {
    if (this.kept.has(name)) return this.keep(name, this.kept.get(name));
    const work = async () => this.keep(name, await make(await buffer(this.storage.read(key))));
    const making =
      this.underWay.get(name) ??
      (this.turnsOf(key).add(work) as Promise<Made>)
        .catch(() => undefined)
        .finally(() => this.underWay.delete(name));
    this.underWay.set(name, making);
    return making;
  }

  private turnsOf(key: string): PQueue {
    const { ownerId = "" } = this.storage.get(key);
    const known = this.turns.get(ownerId);
    if (known) return known;
    const turns = new PQueue({ concurrency: 1 });
    this.turns.set(ownerId, turns);
    return turns.once("idle", () => this.turns.delete(ownerId));
  }

  private keep(name: string, made: Made): Made {
    this.forget(name);
    this.kept.set(name, made);
    this.keptBytes += sizeOf(made);
    for (const oldest of this.kept.keys()) {
      if (this.keptBytes <= MOST_BYTES && this.kept.size <= MOST_COPIES) break;
      this.forget(oldest);
    }
    return made;
  }

  private forget(name: string): void {
    this.keptBytes -= sizeOf(this.kept.get(name));
    this.kept.delete(name);
  }
}

const sizeOf = (made: Made): number => (made instanceof Uint8Array ? made.length : 0);
