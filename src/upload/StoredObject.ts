/*
 * Offers the storage's HTTP interface for one object as typed methods: storing it whole, asking
 * its size, and the steps of a multipart upload. The requests are described here and sent by
 * `StorageConnection`; what comes back in headers and XML is read here too. A missing object or
 * upload becomes undefined, while other failures go on to the caller.
 */
import type { StorageConnection } from "./StorageConnection";
import { isStorageError, xmlText } from "./storageReplies";

export interface UploadedPart {
  /**
   * Counted from 1, in the order of the file's bytes.
   */
  readonly number: number;
  readonly size: number;
  /**
   * Held without quotation marks; `complete` puts them back.
   */
  readonly etag: string;
}

type Progress = (sent: number) => void;

export class StoredObject {
  constructor(private readonly connection: StorageConnection) {}

  async put(body: Blob, type: string, onProgress: Progress): Promise<void> {
    await this.connection.call({ method: "PUT", body, type, onProgress });
  }

  async size(): Promise<number | undefined> {
    const answer = await unless("NoSuchKey", this.connection.call({ method: "HEAD" }));
    return answer && Number(answer.header("content-length"));
  }

  async begin(type: string): Promise<string> {
    const call = { method: "POST", query: { uploads: "" }, type } as const;
    const { text } = await this.connection.call(call);
    return xmlText(text, "UploadId") ?? "";
  }

  async putPart(
    uploadId: string,
    number: number,
    body: Blob,
    onProgress: Progress,
  ): Promise<UploadedPart> {
    const query = { partNumber: String(number), uploadId };
    const answer = await this.connection.call({ method: "PUT", query, body, onProgress });
    return { number, size: body.size, etag: unquoted(answer.header("etag")) };
  }

  /**
   * Undefined means that the storage doesn't know the upload, and an empty list that it holds no
   * parts yet. Only one reply is read, which is why the number of parts has to stay within what a
   * single list can hold.
   */
  async parts(uploadId: string): Promise<UploadedPart[] | undefined> {
    const call = this.connection.call({ method: "GET", query: { uploadId } });
    const answer = await unless("NoSuchUpload", call);
    // The lazy match stops at the first closing tag, so each part is found by itself, and the `s`
    // flag lets one span several lines.
    const parts = answer?.text.matchAll(/<Part>.*?<\/Part>/gs);
    return parts && Array.from(parts, ([part]) => readPart(part));
  }

  async complete(uploadId: string, parts: readonly UploadedPart[]): Promise<void> {
    // Keeps the order it is given, so the caller must pass the parts sorted by number.
    const list = parts.map(
      ({ number, etag }) => `<Part><PartNumber>${number}</PartNumber><ETag>"${etag}"</ETag></Part>`,
    );
    const body = new Blob([`<CompleteMultipartUpload>${list.join("")}</CompleteMultipartUpload>`]);
    const type = "application/xml";
    await this.connection.call({ method: "POST", query: { uploadId }, body, type });
  }
}

function readPart(xml: string): UploadedPart {
  return {
    number: Number(xmlText(xml, "PartNumber")),
    size: Number(xmlText(xml, "Size")),
    etag: unquoted(xmlText(xml, "ETag")),
  };
}

/**
 * Headers carry plain quotation marks, while XML may write them as `&quot;`. Removing both makes
 * etags from either source alike.
 */
const unquoted = (etag: string | null | undefined) => (etag ?? "").replace(/"|&quot;/g, "");

async function unless<T>(code: string, call: Promise<T>): Promise<T | undefined> {
  try {
    // The `await` matters: without it, a failure would leave this function without passing through
    // the catch.
    return await call;
  } catch (error) {
    if (isStorageError(error, code)) return undefined;
    throw error;
  }
}
