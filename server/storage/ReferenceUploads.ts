import type { Collection, Store } from "../store";
import type { ObjectStorage } from "./ObjectStorage";

interface ReferenceUpload {
  /** The file's key in the storage. */
  readonly id: string;
  readonly expiresAt: number;
  readonly isTaken?: boolean;
}

const KEPT_MS = 24 * 60 * 60_000;

/** Files that people upload only for the AI to work with. */
export class ReferenceUploads {
  private readonly uploads: Collection<ReferenceUpload>;

  constructor(
    store: Store,
    private readonly clock: () => number,
    private readonly storage: ObjectStorage,
  ) {
    this.uploads = store.collection("reference_uploads");
  }

  /** Notes that the file to be uploaded under this key is a reference. */
  expect(key: string): void {
    this.uploads.put({ id: key, expiresAt: this.clock() + KEPT_MS });
  }

  /** Keeps a new task's references for another day, so that they last until the task ends. */
  take(accountId: string, urls: readonly string[]): void {
    for (const { id } of this.among(accountId, urls))
      this.uploads.put({ id, expiresAt: this.clock() + KEPT_MS, isTaken: true });
  }

  async forget(accountId: string, urls: readonly string[]): Promise<void> {
    await Promise.all(this.among(accountId, urls).map(({ id }) => this.storage.delete(id)));
  }

  /** Deletes a reference that a form no longer needs, unless a task has taken it. */
  async discard(accountId: string, url: string): Promise<void> {
    const [upload] = this.among(accountId, [url]);
    if (upload && !upload.isTaken) await this.storage.delete(upload.id);
  }

  async forgetExpired(): Promise<void> {
    const now = this.clock();
    const expired = this.uploads.below("expiresAt", now);
    const deletions = expired.map(({ id }) => this.storage.delete(id));
    this.uploads.deleteBelow("expiresAt", now);
    await Promise.all(deletions);
  }

  private among(accountId: string, urls: readonly string[]): ReferenceUpload[] {
    return this.storage.uploadsAmong(accountId, urls).flatMap((key) => this.uploads.get(key) ?? []);
  }
}
