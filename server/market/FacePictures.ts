import { randomUUID } from "node:crypto";
import type { Readable } from "node:stream";
import { Refusal } from "../Refusal";
import { FACES, type ObjectStorage } from "../storage/ObjectStorage";
import type { Collection, Store } from "../store";

interface FacePicture {
  readonly id: string;
  readonly ownerId: string;
}

/** Earlier versions kept the picture itself here. */
interface FormerPicture extends FacePicture {
  readonly type: string;
  readonly base64?: string;
}

const PATH = "/media/uploads/";
const LIMIT_MB = 5;

/** What the file itself begins with: its name and the sender's word prove nothing. */
const BEGINNINGS = {
  "image/jpeg": /^\xff\xd8\xff/,
  "image/png": /^\x89PNG/,
  "image/gif": /^GIF8[79]a/,
  "image/webp": /^RIFF.{4}WEBP/s,
};

/** Apart from people's own uploads, which are gone after the run that they were for. */
const keyOf = (id: string) => FACES + id;
const idIn = (url: string) => url.slice(PATH.length);

/** The pictures of faces, in the storage. Whoever knows the address of one can see it. */
export class FacePictures {
  private readonly pictures: Collection<FacePicture>;

  constructor(
    private readonly store: Store,
    private readonly storage: ObjectStorage,
  ) {
    this.pictures = store.collection("uploads");
  }

  /** Takes all or none, and gives their addresses. */
  async add(ownerId: string, images: readonly Buffer[]): Promise<string[]> {
    const checked = images.map((bytes) => ({ id: randomUUID(), type: typeOf(bytes), bytes }));
    await Promise.all(
      checked.map(({ id, type, bytes }) => this.storage.add(keyOf(id), type, bytes)),
    );
    return checked.map(({ id }) => {
      this.pictures.put({ id, ownerId });
      return PATH + id;
    });
  }

  get(id: string): { type: string; size: number; bytes: Readable } | undefined {
    if (!this.pictures.get(id)) return undefined;
    const { type, size } = this.storage.get(keyOf(id));
    return { type, size, bytes: this.storage.read(keyOf(id)) };
  }

  /** Who uploaded the picture at this address. */
  ownerOf(url: string): string | undefined {
    return url.startsWith(PATH) ? this.pictures.get(idIn(url))?.ownerId : undefined;
  }

  isGone(url: string): boolean {
    return url.startsWith(PATH) && !this.ownerOf(url);
  }

  /** Passes over addresses of other people's pictures, and of those from elsewhere. */
  async remove(ownerId: string, urls: readonly string[]): Promise<void> {
    const own = urls.filter((url) => this.ownerOf(url) === ownerId).map(idIn);
    for (const id of own) this.pictures.delete(id);
    await Promise.all(own.map((id) => this.storage.delete(keyOf(id))));
  }

  /** Brings what earlier versions kept in the database into the storage. */
  async moveFormer(): Promise<void> {
    const former = this.store.collection<FormerPicture>("uploads").all();
    for (const { id, ownerId, type, base64 } of former) {
      if (base64 === undefined) continue;
      await this.storage.add(keyOf(id), type, Buffer.from(base64, "base64"));
      this.pictures.put({ id, ownerId });
    }
  }
}

function typeOf(bytes: Buffer): string {
  if (bytes.length > LIMIT_MB * 1024 ** 2) throw new Refusal(413, `单张图片不能超过${LIMIT_MB}MB`);
  const beginning = bytes.toString("latin1", 0, 12);
  const type = Object.entries(BEGINNINGS).find(([, pattern]) => pattern.test(beginning))?.[0];
  if (!type) throw new Refusal(415, "仅支持 JPG、PNG、GIF 和 WebP 图片");
  return type;
}
