import { createHash, randomUUID } from "node:crypto";
import { rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { Readable } from "node:stream";
import { Refusal } from "../Refusal";
import type { Collection, Store } from "../store";
import { ByteFiles } from "./ByteFiles";
import { Room } from "./Room";

export const ENDPOINT = "/media/storage";
export const BUCKET = "nimbo-uploads";

export const urlOf = (key: string) => `${ENDPOINT}/${BUCKET}/${key}`;

export const UPLOADS = "uploads/";
/**
 * The folder of face pictures. They are served only under `/media/uploads/`, to anybody who knows the
 * address.
 */
export const FACES = "faces/";

export const folderOf = (accountId: string) => `${UPLOADS}${accountId}/`;

/** The folder of what was made by AI. */
export const MADE = "made/";

const ADDRESS = new RegExp(`${urlOf("")}((?:${UPLOADS}|${MADE})[^"?\\\\\\s]+)`, "g");

/**
 * A picture made by AI has a small copy beside it, and a video its cover. Under this common name they are hidden
 * together.
 */
const nameOf = (key: string) =>
  key.startsWith(MADE) ? key.replace(/(-small)?\.(jpg|mp4)$/, "") : key;
const keysOf = (name: string) =>
  name.startsWith(MADE) ? ["-small.jpg", ".jpg", ".mp4"].map((end) => name + end) : [name];

/** The names of the files whose addresses stand in a JSON text. */
export const filesIn = (json: string): Set<string> =>
  new Set([...json.matchAll(ADDRESS)].map(([, key]) => nameOf(key!)));

export const uploaderOf = (key: string) => key.split("/")[1]!;

/** Face pictures don't count. */
export const isUpload = (url: string) => url.startsWith(urlOf(UPLOADS));

export interface StoredObject {
  readonly id: string;
  /** The person who has uploaded it or had it made. Some videos from earlier versions have none. */
  readonly ownerId?: string;
  readonly type: string;
  readonly size: number;
  readonly etag: string;
  /** Whether the bytes were deleted. The key stays taken, so that its address never shows another file. */
  readonly isGone?: boolean;
}

interface PartUpload {
  readonly id: string;
  readonly key: string;
  readonly type: string;
  readonly begunAt: number;
}

export interface Part {
  readonly id: string;
  readonly ownerId: string;
  readonly uploadId: string;
  readonly number: number;
  readonly size: number;
  readonly etag: string;
}

export type NamedPart = Pick<Part, "number" | "etag">;

interface HiddenObject {
  readonly id: string;
  readonly at: number;
}

/** How long hidden files are kept: a phone that was switched off may still publish a post that shows them. */
const HIDDEN_KEPT_MS = 30 * 24 * 60 * 60_000;
/** Deleting the thousands of files of a long script at once would hold up everybody. */
const MOST_DELETED = 100;
const SMALLEST_PART_BYTES = 102_400;
/** Each file counts as at least 64 KB, since a disk can hold only so many files. */
const ROOM = "max(body ->> 'size', 65536)";
const UPLOAD_KEPT_MS = 3 * 24 * 60 * 60_000;

const noSuchUpload = () => new Refusal(404, "上传任务不存在", "NoSuchUpload");

export class ObjectStorage {
  private readonly objects: Collection<StoredObject>;
  private readonly hidden: Collection<HiddenObject>;
  private readonly uploads: Collection<PartUpload>;
  private readonly parts: Collection<Part>;
  private readonly completions = new Map<string, Promise<StoredObject>>();

  private readonly files: ByteFiles;
  private readonly folder: string;
  readonly room: Room;

  constructor(
    private readonly store: Store,
    private readonly clock: () => number,
  ) {
    const home = store.db.memory ? tmpdir() : dirname(store.db.name);
    this.folder = join(home, store.db.memory ? `storage-${randomUUID()}` : "storage");
    this.files = new ByteFiles(this.folder);
    this.objects = store.collection("storage_objects");
    this.hidden = store.collection("hidden_objects");
    this.uploads = store.collection("storage_uploads");
    this.parts = store.collection("storage_parts");
    const totals = [this.objects.total("ownerId", ROOM), this.parts.total("ownerId", ROOM)];
    this.room = new Room(home, (ownerId) => totals.reduce((sum, of) => sum + of(ownerId), 0));
  }

  get(key: string): StoredObject {
    const object = this.objects.get(key);
    if (!object || !this.has(key)) throw new Refusal(404, "文件不存在", "NoSuchKey");
    return object;
  }

  /** The key of the small copy that lies beside a picture made by AI. */
  smallCopyOf(key: string): string | undefined {
    const small = key.replace(/\.jpg$/, "-small.jpg");
    return small !== key && this.objects.get(small) ? small : undefined;
  }

  read(key: string, range?: { start: number; end: number }): Readable {
    return this.files.read(key, range);
  }

  async put(key: string, type: string, bytes: Readable): Promise<StoredObject> {
    const { size, md5 } = await this.files.receive(key, [bytes], (received) =>
      this.refuseOther(key, received.md5),
    );
    return this.keep({ id: key, ownerId: uploaderOf(key), type, size, etag: md5 });
  }

  async add(
    key: string,
    type: string,
    bytes: Uint8Array,
    ownerId = uploaderOf(key),
  ): Promise<string> {
    const { size, md5 } = await this.room.take(ownerId, bytes.length, () =>
      this.files.receive(key, [Readable.from([Buffer.from(bytes)])]),
    );
    this.keep({ id: key, ownerId, type, size, etag: md5 });
    return urlOf(key);
  }

  /** The keys of this person's uploads among the `urls`. Their files may be missing. */
  uploadsAmong(accountId: string, urls: readonly string[]): string[] {
    return urls
      .filter((url) => url.startsWith(urlOf(folderOf(accountId))))
      .map((url) => url.slice(urlOf("").length));
  }

  has(key: string): boolean {
    const object = this.objects.get(key);
    return object !== undefined && !object.isGone && !this.isHidden(nameOf(key));
  }

  ownerOf(name: string): string | undefined {
    return keysOf(name).flatMap((key) => this.objects.get(key)?.ownerId ?? [])[0];
  }

  isHidden(name: string): boolean {
    return this.hidden.get(name) !== undefined;
  }

  /** The file is deleted a month later, unless it is shown again. */
  hide(name: string): void {
    this.hidden.put({ id: name, at: this.clock() });
  }

  show(name: string): void {
    this.hidden.delete(name);
  }

  async deleteHidden(): Promise<void> {
    const oldest = this.clock() - HIDDEN_KEPT_MS;
    const due = this.hidden.below("at", oldest).slice(0, MOST_DELETED);
    await Promise.all(due.flatMap(({ id }) => keysOf(id)).map((key) => this.delete(key)));
    for (const { id } of due) this.hidden.delete(id);
  }

  async delete(key: string): Promise<void> {
    const object = this.objects.get(key);
    if (object) this.keep({ ...object, size: 0, isGone: true });
    const begun = this.uploads.where("key", key);
    await Promise.all([this.files.delete(key), ...begun.map((upload) => this.forget(upload))]);
  }

  /** Only for the start of the server, as it also deletes uploads that are still arriving. */
  deleteUnfinished(): void {
    this.files.deleteUnfinished();
  }

  async close(): Promise<void> {
    if (this.store.db.memory) await rm(this.folder, { recursive: true, force: true });
  }

  async begin(key: string, type: string): Promise<string> {
    const oldest = this.clock() - UPLOAD_KEPT_MS;
    const abandoned = this.uploads.below("begunAt", oldest);
    await Promise.all(abandoned.map((upload) => this.abort(upload.key, upload.id)));

    const id = randomUUID().replaceAll("-", "").toUpperCase();
    this.uploads.put({ id, key, type, begunAt: this.clock() });
    return id;
  }

  async putPart(key: string, uploadId: string, number: number, bytes: Readable): Promise<Part> {
    this.upload(key, uploadId);
    const id = `${uploadId}/${number}`;
    const { size, md5 } = await this.files.receive(id, [bytes], () => {
      // Looks again, as the parts may have been joined or deleted while these bytes arrived.
      if (this.completions.has(uploadId)) throw noSuchUpload();
      this.upload(key, uploadId);
    });
    const part = { id, ownerId: uploaderOf(key), uploadId, number, size, etag: md5 };
    this.parts.put(part);
    return part;
  }

  partsOf(key: string, uploadId: string): Part[] {
    this.upload(key, uploadId);
    return this.parts.where("uploadId", uploadId).toSorted((a, b) => a.number - b.number);
  }

  /** A second call gets the same answer while the first one runs. */
  complete(key: string, uploadId: string, named: readonly NamedPart[]): Promise<StoredObject> {
    const running = this.completions.get(uploadId);
    if (running) return running;
    const completion = this.join(this.upload(key, uploadId), named).finally(() =>
      this.completions.delete(uploadId),
    );
    this.completions.set(uploadId, completion);
    return completion;
  }

  async abort(key: string, uploadId: string): Promise<void> {
    await this.forget(this.upload(key, uploadId));
  }

  private async join({ id, key, type }: PartUpload, named: readonly NamedPart[]) {
    const parts = this.chosen(this.partsOf(key, id), named);
    const hash = createHash("md5");
    for (const part of parts) hash.update(part.etag, "hex");
    const etag = `${hash.digest("hex").toUpperCase()}-${parts.length}`;
    const { files } = this;
    function* sources() {
      for (const part of parts) yield files.read(part.id);
    }
    const whole = parts.reduce((sum, { size }) => sum + size, 0);
    const ownerId = uploaderOf(key);
    const { size } = await this.room.take(ownerId, whole, () =>
      files.receive(key, sources(), () => this.refuseOther(key, etag)),
    );
    const object = this.keep({ id: key, ownerId, type, size, etag });
    await this.forget({ id });
    return object;
  }

  private chosen(present: readonly Part[], named: readonly NamedPart[]): Part[] {
    if (named.length === 0) throw new Refusal(400, "没有分片", "MalformedXML");
    return named.map(({ number, etag }, index) => {
      const part = present.find((each) => each.number === number && each.etag === etag);
      if (!part) throw new Refusal(400, "分片不存在", "InvalidPart");
      if (index > 0 && number <= named[index - 1]!.number)
        throw new Refusal(400, "分片顺序错误", "InvalidPartOrder");
      if (index < named.length - 1 && part.size < SMALLEST_PART_BYTES)
        throw new Refusal(400, "分片过小", "EntityTooSmall");
      return part;
    });
  }

  private upload(key: string, uploadId: string): PartUpload {
    const upload = this.uploads.get(uploadId);
    if (upload?.key !== key) throw noSuchUpload();
    return upload;
  }

  private refuseOther(key: string, etag: string): void {
    const present = this.objects.get(key);
    if (present && present.etag !== etag) throw new Refusal(409, "文件已存在", "FileAlreadyExists");
  }

  private keep(object: StoredObject): StoredObject {
    this.objects.put(object);
    return object;
  }

  private async forget({ id }: Pick<PartUpload, "id">): Promise<void> {
    const parts = this.parts.where("uploadId", id);
    this.store.transaction(() => {
      this.uploads.delete(id);
      for (const part of parts) this.parts.delete(part.id);
    });
    await Promise.all(parts.map((part) => this.files.delete(part.id)));
  }
}
