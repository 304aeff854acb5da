import type { Collection, Store } from "../store";
import type { ObjectStorage } from "./ObjectStorage";

interface ReferenceUpload {
  /** Its key in the storage. */
  readonly id: string;
  readonly expiresAt: number;
  /** A run works with it. */
  readonly isTaken?: boolean;
}

const KEPT_MS = 24 * 60 * 60_000;

/**
 * What people upload only for the AI to work with. They were promised that it doesn't stay. Their other
 * uploads, such as an avatar, are never touched here, also when a run refers to them.
 */
export class ReferenceUploads {
  private readonly uploads: Collection<ReferenceUpload>;

  constructor(
    store: Store,
    private readonly clock: () => number,
    private readonly storage: ObjectStorage,
  ) {
    this.uploads = store.collection("reference_uploads");
  }

  /** Whatever comes to lie under this key is a reference. */
  expect(key: string): void {
    this.uploads.put({ id: key, expiresAt: this.clock() + KEPT_MS });
  }

  /** For a run that begins: nothing but its end takes them away. */
  take(accountId: string, urls: readonly string[]): void {
    for (const { id } of this.among(accountId, urls))
      this.uploads.put({ id, expiresAt: this.clock() + KEPT_MS, isTaken: true });
  }

  /** For a run that has ended. */
  async forget(accountId: string, urls: readonly string[]): Promise<void> {
    await Promise.all(this.among(accountId, urls).map(({ id }) => this.storage.delete(id)));
  }

  /** For one that has left its form. The person may not know that a run has begun with it. */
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
