import { randomUUID } from "node:crypto";
import { Refusal } from "../Refusal";
import type { Collection, Store } from "../store";

interface Upload {
  readonly id: string;
  readonly ownerId: string;
  readonly type: string;
  readonly base64: string;
}

const PATH = "/media/uploads/";
const LIMIT_BYTES = 5 * 1024 * 1024;

/** What the file itself begins with: its name and the sender's word prove nothing. */
const BEGINNINGS = {
  "image/jpeg": /^\xff\xd8\xff/,
  "image/png": /^\x89PNG/,
  "image/gif": /^GIF8[79]a/,
  "image/webp": /^RIFF.{4}WEBP/s,
};

/** Pictures that people sent in. Whoever knows the address of one can see it. */
export class Uploads {
  private readonly uploads: Collection<Upload>;

  constructor(store: Store) {
    this.uploads = store.collection("uploads");
  }

  /** Gives the address. */
  add(ownerId: string, bytes: Buffer): string {
    if (bytes.length > LIMIT_BYTES) throw new Refusal(413, "单张图片不能超过5MB");
    const beginning = bytes.toString("latin1", 0, 12);
    const type = Object.entries(BEGINNINGS).find(([, pattern]) => pattern.test(beginning))?.[0];
    if (!type) throw new Refusal(415, "仅支持 JPG、PNG、GIF 和 WebP 图片");

    const id = randomUUID();
    this.uploads.put({ id, ownerId, type, base64: bytes.toString("base64") });
    return PATH + id;
  }

  get(id: string): { type: string; bytes: Buffer } | undefined {
    const upload = this.uploads.get(id);
    return upload && { type: upload.type, bytes: Buffer.from(upload.base64, "base64") };
  }

  /** Passes over addresses of other people's pictures, and of those from elsewhere. */
  remove(ownerId: string, urls: readonly string[]): void {
    for (const url of urls) {
      const upload = url.startsWith(PATH) && this.uploads.get(url.slice(PATH.length));
      if (upload && upload.ownerId === ownerId) this.uploads.delete(upload.id);
    }
  }
}

/** Refuses addresses that a viewer's app should never open as a picture. */
export function checkImageUrls(urls: readonly string[]): void {
  if (!urls.every((url) => /^(https?:\/)?\/[^/\\]/.test(url)))
    throw new Refusal(400, "图片地址无效");
}
