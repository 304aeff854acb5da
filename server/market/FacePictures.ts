/*
 * Gives pictures addresses under /media/uploads/, with a small record for each in the database and
 * the bytes in the object storage. Several records may share one file: readdress adds a record
 * that points to the same file, and remove deletes the file once none of the owner's records needs
 * it. Where a picture is moved, a chain of moves leads from its old address to the present one.
 * Samples begin with their bytes in the record, and since get reads only from the storage,
 * storeAll has to run first.
 */
import { randomUUID } from "node:crypto";
import { readFileSync } from "node:fs";
import type { Readable } from "node:stream";
import { Refusal } from "../Refusal";
import { FACES, type ObjectStorage } from "../storage/ObjectStorage";
import type { Collection, Store } from "../store";

interface FacePicture {
  readonly id: string;
  readonly ownerId: string;
  /** The picture's first id, after which the file is named. */
  readonly formerId?: string;
}

/** A picture whose bytes lie in the database until `storeAll` moves them into the storage. */
interface UnstoredPicture extends FacePicture {
  readonly type: string;
  readonly base64?: string;
}

/** `id` is the former address of a picture, and `to` its next one. */
interface Move {
  readonly id: string;
  readonly to: string;
}

const PATH = "/media/uploads/";
const LIMIT_MB = 5;

/** A file's name, or the type that its sender gives, proves nothing. */
const BEGINNINGS = {
  "image/jpeg": /^\xff\xd8\xff/,
  "image/png": /^\x89PNG/,
  "image/gif": /^GIF8[79]a/,
  "image/webp": /^RIFF.{4}WEBP/s,
};

/**
 * A picture that never got a second address has no formerId, and its file is named after its own
 * id.
 */
const keyOf = ({ id, formerId = id }: Pick<FacePicture, "id" | "formerId">) => FACES + formerId;
const idIn = (url: string) => url.slice(PATH.length);

/** Anybody who knows the address of a picture can see it. */
export class FacePictures {
  private readonly pictures: Collection<FacePicture>;
  private readonly moves: Collection<Move>;

  constructor(
    private readonly store: Store,
    private readonly storage: ObjectStorage,
  ) {
    this.pictures = store.collection("uploads");
    this.moves = store.collection("moved_pictures");
  }

  async add(ownerId: string, images: readonly Buffer[]): Promise<string[]> {
    // All images are checked before the first is stored, so a single bad one refuses the whole
    // batch.
    const checked = images.map((bytes) => ({ id: randomUUID(), type: typeOf(bytes), bytes }));
    await Promise.all(
      checked.map(({ id, type, bytes }) => this.storage.add(keyOf({ id }), type, bytes, ownerId)),
    );
    // The records follow the files, so that no address leads to a file that isn't stored yet.
    return checked.map(({ id }) => {
      this.pictures.put({ id, ownerId });
      return PATH + id;
    });
  }

  addSample(ownerId: string, name: string): string {
    const base64 = readFileSync(
      new URL(`../media/pictures/${name}.webp`, import.meta.url),
      "base64",
    );
    // The name serves as the id, so a sample has the same address however often it is added.
    const picture: UnstoredPicture = { id: name, ownerId, type: "image/webp", base64 };
    this.pictures.put(picture);
    return PATH + name;
  }

  keyOf(id: string): string | undefined {
    const picture = this.pictures.get(id);
    return picture && keyOf(picture);
  }

  get(id: string): { type: string; size: number; bytes: Readable } | undefined {
    const key = this.keyOf(id);
    if (!key) return undefined;
    const { type, size } = this.storage.get(key);
    return { type, size, bytes: this.storage.read(key) };
  }

  keyAt(url: string): string | undefined {
    return url.startsWith(PATH) ? this.keyOf(idIn(url)) : undefined;
  }

  ownerOf(url: string): string | undefined {
    return url.startsWith(PATH) ? this.pictures.get(idIn(url))?.ownerId : undefined;
  }

  /**
   * An address outside PATH doesn't count as gone, as there is no record to judge it by.
   */
  isGone(url: string): boolean {
    return url.startsWith(PATH) && !this.ownerOf(url);
  }

  /** Gives a picture a second address. Either one can be removed without the other. */
  readdress(url: string): string {
    const picture = this.pictures.get(idIn(url));
    if (!picture) return url;
    const id = randomUUID();
    // The order of the spread matters. From { id: "b", formerId: "a" } the new record takes the
    // formerId "a", which overwrites "b", so it still leads to the file of "a".
    this.pictures.put({ formerId: picture.id, ...picture, id });
    return PATH + id;
  }

  /** Gives a picture a new address, to which `placeOf` leads from the old one. */
  move(url: string): string {
    const to = this.readdress(url);
    // An unknown address comes back unchanged, and then there is no move to record. The old
    // address works until it is given to remove.
    if (to !== url) this.moves.put({ id: url, to });
    return to;
  }

  /**
   * Moves from x to y and from y to z lead from x to z. This ends, as each move goes to a fresh
   * id.
   */
  placeOf(url: string): string {
    const next = this.moves.get(url)?.to;
    return next ? this.placeOf(next) : url;
  }

  async remove(ownerId: string, urls: readonly string[]): Promise<void> {
    // Addresses that belong to others or are unknown are skipped silently.
    const own = urls.filter((url) => this.ownerOf(url) === ownerId).map(idIn);
    // The files' names come from the records, so they must be read before these are deleted.
    const keys = own.map((id) => keyOf(this.pictures.get(id)!));
    for (const id of own) this.pictures.delete(id);
    // The owner's other records are enough to search, because readdress copies the ownerId. If "a"
    // and "b" share a file and "a" is removed, "b" still needs it and the file stays.
    const needed = new Set(this.pictures.where("ownerId", ownerId).map(keyOf));
    const spent = keys.filter((key) => !needed.has(key));
    await Promise.all(spent.map((key) => this.storage.delete(key)));
  }

  async storeAll(): Promise<void> {
    const pictures = this.store.collection<UnstoredPicture>("uploads").all();
    for (const { id, ownerId, type, base64 } of pictures) {
      if (base64 === undefined) continue;
      // The file is stored before the record loses its bytes. If the work stops in between, the
      // next run finds the base64 again and repeats this picture.
      await this.storage.add(keyOf({ id }), type, Buffer.from(base64, "base64"), ownerId);
      this.pictures.put({ id, ownerId });
    }
  }
}

function typeOf(bytes: Buffer): string {
  // The limit is 5,242,880 bytes, and a picture of exactly that size passes.
  if (bytes.length > LIMIT_MB * 1024 ** 2) throw new Refusal(413, `单张图片不能超过${LIMIT_MB}MB`);
  // In latin1 each byte becomes the character with the same code, so the patterns can test raw
  // bytes. The longest pattern, for WebP, covers 12.
  const beginning = bytes.toString("latin1", 0, 12);
  const type = Object.entries(BEGINNINGS).find(([, pattern]) => pattern.test(beginning))?.[0];
  if (!type) throw new Refusal(415, "仅支持 JPG、PNG、GIF 和 WebP 图片");
  return type;
}
