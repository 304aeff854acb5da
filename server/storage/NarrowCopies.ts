import { buffer } from "node:stream/consumers";
import PQueue from "p-queue";
import { Studio } from "../studio/Studio";
import type { ObjectStorage } from "./ObjectStorage";

/** Others can't be drawn here, or move. */
const DRAWABLE = /^image\/(jpeg|png|webp)$/;
const MOST_BYTES = 64 * 1024 * 1024;
const MOST_COPIES = 10_000;

type Copy = Uint8Array | undefined;

/**
 * Pictures in the widths that are asked for. Anybody may ask, for any width: so they are drawn one after the
 * other, and only those that were asked for last are kept, in memory.
 */
export class NarrowCopies {
  /** Of its own, so that no copy waits for a film. */
  private readonly studio = new Studio();
  private readonly turns = new PQueue({ concurrency: 1 });
  private readonly underWay = new Map<string, Promise<Copy>>();
  /** The one asked for last comes last. */
  private readonly kept = new Map<string, Copy>();
  private keptBytes = 0;

  constructor(private readonly storage: ObjectStorage) {}

  /** None if the picture isn't wider. */
  async of(key: string, width: number): Promise<Copy> {
    const { type, etag } = this.storage.get(key);
    if (!DRAWABLE.test(type)) return undefined;
    const name = `${key} ${etag} ${width}`;
    const copy = this.kept.has(name) ? this.kept.get(name) : await this.draw(name, key, width);
    this.keep(name, copy);
    return copy;
  }

  close(): Promise<void> {
    this.turns.clear();
    return this.studio.close();
  }

  private draw(name: string, key: string, width: number): Promise<Copy> {
    const narrow = async () => {
      const picture = await buffer(this.storage.read(key)).catch(() => undefined);
      return picture && this.studio.narrow(picture, width);
    };
    const drawing =
      this.underWay.get(name) ??
      (this.turns.add(narrow) as Promise<Copy>).finally(() => this.underWay.delete(name));
    this.underWay.set(name, drawing);
    return drawing;
  }

  private keep(name: string, copy: Copy): void {
    this.forget(name);
    this.kept.set(name, copy);
    this.keptBytes += copy?.length ?? 0;
    for (const oldest of this.kept.keys()) {
      if (this.keptBytes <= MOST_BYTES && this.kept.size <= MOST_COPIES) return;
      this.forget(oldest);
    }
  }

  private forget(name: string): void {
    this.keptBytes -= this.kept.get(name)?.length ?? 0;
    this.kept.delete(name);
  }
}
