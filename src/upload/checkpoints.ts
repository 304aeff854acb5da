/*
 * Remembers begun multipart uploads in the browser's database, so that they can continue after an
 * interruption. `checkpointId` derives an id from the file and the account, and `find` looks it
 * up, clearing out expired entries on the way. Writes and deletions aren't waited for, and a
 * failed read counts as having no checkpoint.
 */
import { bestEffort } from "../kernel/bestEffort";
import { isFresh } from "../kernel/clock";
import { database } from "../platform/database";
import { ownedKey } from "../storage/owned";
import { sha256 } from "./digests";

export interface Checkpoint {
  readonly id: string;
  readonly bucket: string;
  readonly objectKey: string;
  readonly fileUrl: string;
  readonly uploadId: string;
  readonly begunAt: number;
}

const STORE = "uploads";
const VALID_MS = 24 * 60 * 60_000;
const SAMPLE_BYTES = 64 * 1024;

const store = database("oss_multipart_checkpoints", (created) => {
  created.createObjectStore(STORE, { keyPath: "id" });
});

export async function checkpointId(file: File, accountId: string): Promise<string> {
  const { name, size, lastModified } = file;
  const facts = JSON.stringify([name, size, lastModified]);
  // Reads at most 128 KiB of the content, so even a huge file gets its id quickly. In a file of up
  // to 64 KiB, both slices hold all of it.
  const sample = new Blob([facts, file.slice(0, SAMPLE_BYTES), file.slice(-SAMPLE_BYTES)]);
  return ownedKey(await sha256(await sample.arrayBuffer()), accountId);
}

/** If the browser can't store checkpoints, interrupted uploads start over. */
export const checkpoints = {
  async find(id: string): Promise<Checkpoint | undefined> {
    try {
      const all: Checkpoint[] = await store.read(STORE, (uploads) => uploads.getAll());
      const isOld = ({ begunAt }: Checkpoint) => !isFresh(begunAt, VALID_MS);
      all.filter(isOld).forEach((old) => this.delete(old.id));
      // The list was read before the deletions above, so expired entries are still in it and must
      // be passed over.
      return all.find((checkpoint) => checkpoint.id === id && !isOld(checkpoint));
    } catch {
      return undefined;
    }
  },

  put(checkpoint: Checkpoint): void {
    bestEffort(store.write([STORE], (uploads) => uploads.put(checkpoint)));
  },

  delete(id: string): void {
    bestEffort(store.write([STORE], (uploads) => uploads.delete(id)));
  },
};
