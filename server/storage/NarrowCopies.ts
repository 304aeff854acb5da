import { buffer } from "node:stream/consumers";
import PQueue from "p-queue";
import { stillShape } from "../media/stillShape";
import type { Size } from "../media/svg";
import { Studio } from "../aiStandIn/painter/Studio";
import type { ObjectStorage } from "./ObjectStorage";

const DRAWABLE = /^image\/(jpeg|png|webp)$/;
const MOST_BYTES = 64 * 1024 * 1024;
const MOST_COPIES = 10_000;
/** Sizes are rounded up to these steps, so that fewer different copies are needed. */
const STEP_PIXELS = 160;

const stepAbove = (length: number) => Math.ceil(length / STEP_PIXELS) * STEP_PIXELS;

type Copy = Uint8Array | undefined;

export class NarrowCopies {
  /** A studio of its own, so that no copy waits for a video to be made. */
  private readonly studio = new Studio();
  private readonly turns = new PQueue({ concurrency: 1 });
  private readonly underWay = new Map<string, Promise<Copy>>();
  /** The copies in memory, with the last used one at the end. */
  private readonly kept = new Map<string, Copy>();
  private keptBytes = 0;

  constructor(private readonly storage: ObjectStorage) {}

  /** A copy that is large enough to fill the place. `undefined` if the picture itself is to be sent. */
  async of(key: string, place: Size): Promise<Copy> {
    const { type, etag } = this.storage.get(key);
    if (!DRAWABLE.test(type)) return undefined;
    const size = { width: stepAbove(place.width), height: stepAbove(place.height) };
    const name = `${key} ${etag} ${size.width} ${size.height}`;
    const copy = this.kept.has(name) ? this.kept.get(name) : await this.draw(name, key, size);
    this.keep(name, copy);
    return copy;
  }

  close(): Promise<void> {
    this.turns.clear();
    return this.studio.close();
  }

  private draw(name: string, key: string, { width, height }: Size): Promise<Copy> {
    const narrow = async () => {
      const picture = await buffer(this.storage.read(key)).catch(() => undefined);
      const shape = picture && stillShape(picture);
      return shape && this.studio.narrow(picture, Math.max(width, stepAbove(height * shape)));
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
