import { createHash, type Hash, randomUUID } from "node:crypto";
import {
  createReadStream,
  createWriteStream,
  existsSync,
  readdirSync,
  renameSync,
  rmSync,
} from "node:fs";
import { mkdir, rm } from "node:fs/promises";
import { dirname, join } from "node:path";
import type { Readable } from "node:stream";
import { pipeline } from "node:stream/promises";
import { refuseLastRoom } from "./Room";

export interface Received {
  readonly size: number;
  /** In upper-case hex. */
  readonly md5: string;
}

const ARRIVING = ".arriving";

export class ByteFiles {
  constructor(private readonly folder: string) {}

  /** Stores the bytes under `key` once all have arrived. If `check` throws, nothing is stored. */
  async receive(
    key: string,
    sources: Iterable<Readable>,
    check: (received: Received) => void = () => {},
  ): Promise<Received> {
    await mkdir(this.folder, { recursive: true, mode: 0o700 });
    const arriving = join(this.folder, randomUUID() + ARRIVING);
    const hash = createHash("md5");
    try {
      const size = await pour(sources, hash, arriving);
      const received = { size, md5: hash.digest("hex").toUpperCase() };
      check(received);
      // Doesn't `await`, so that what `check` found still holds.
      renameSync(arriving, this.pathOf(key));
      return received;
    } catch (error) {
      await rm(arriving, { force: true });
      throw error;
    }
  }

  /** Both ends of `range` are included. */
  read(key: string, range?: { start: number; end: number }): Readable {
    return createReadStream(this.pathOf(key), range);
  }

  async delete(key: string): Promise<void> {
    await rm(this.pathOf(key), { force: true });
  }

  /**
   * Deletes files that were still arriving when the server was killed. Must not `await`, as new files could
   * begin to arrive meanwhile.
   */
  deleteUnfinished(): void {
    if (!existsSync(this.folder)) return;
    const unfinished = readdirSync(this.folder).filter((name) => name.endsWith(ARRIVING));
    for (const name of unfinished) rmSync(join(this.folder, name));
  }

  /** The file is named after a hash of the key, so that no key leads out of the folder. */
  private pathOf(key: string): string {
    return join(this.folder, createHash("sha256").update(key).digest("hex"));
  }
}

async function pour(sources: Iterable<Readable>, hash: Hash, path: string): Promise<number> {
  let size = 0;
  async function* measured() {
    for (const source of sources)
      for await (const chunk of source as AsyncIterable<Buffer>) {
        refuseLastRoom(dirname(path));
        hash.update(chunk);
        size += chunk.length;
        yield chunk;
      }
  }
  await pipeline(measured, createWriteStream(path, { mode: 0o600 }));
  return size;
}
