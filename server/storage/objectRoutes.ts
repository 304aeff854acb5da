/*
 * Serves stored files over HTTP in the manner of an object storage, with errors and lists in XML.
 * Plain reads need no signature, while writes and lists of parts go through `ownKeyIn`, which
 * checks the signature and the folder. Small files arrive in one PUT. For large ones, a POST with
 * `uploads` begins an upload and gives its id, PUTs with that id bring the parts, and a last POST
 * joins them, unless a DELETE gives the upload up. Bodies flow to the storage as streams, counted
 * against their owner's room.
 */
import { text } from "node:stream/consumers";
import { Readable } from "node:stream";
import type { FastifyInstance, FastifyReply, FastifyRequest } from "fastify";
import type { Size } from "../media/svg";
import { Refusal } from "../Refusal";
import { checkSignature } from "./checkSignature";
import { FACES, type ObjectStorage, type StoredObject, uploaderOf, UPLOADS } from "./ObjectStorage";
import type { NarrowCopies } from "./NarrowCopies";
import type { TemporaryKeys } from "./TemporaryKeys";
import { wishedPlace } from "./wishedPlace";
import { namedPartsIn, replyWithStorageError, xml } from "./xml";

interface Options {
  bucket: string;
  storage: ObjectStorage;
  copies: NarrowCopies;
  keys: TemporaryKeys;
  clock: () => number;
}

/**
 * "*" is the rest of the path with its slashes, which is the object's key.
 */
type ObjectRequest = FastifyRequest<{ Params: { bucket: string; "*": string } }>;

const LARGEST_BODY_BYTES = 64 * 1024 * 1024;
/**
 * The list of parts is read into memory as a whole, unlike files, so its limit is much lower.
 */
const LARGEST_LIST_BYTES = 1024 * 1024;
const MOST_PARTS = 10_000;
const LONGEST_KEY = 1023;
/** The shorter side of the small copies that lie beside pictures made by AI. */
const SMALL_SIDE = 480;
const A_MONTH = "public, max-age=2592000";
/** The types that a browser may show. All others, such as SVG with its scripts, are sent as downloads. */
const MEDIA_TYPE = /^(image\/(jpeg|png|webp|heic|gif|bmp)|(video|audio)\/[\w.+-]+)$/;

/**
 * People can write only in their own folders. Anybody who knows an object's address can read it here, except
 * for face pictures.
 */
export async function objectRoutes(app: FastifyInstance, options: Options): Promise<void> {
  const { bucket, storage, copies, keys, clock } = options;
  const path = "/:bucket/*";
  // Lengths and ranges count the bytes as stored, which compression would change.
  const uncompressed = { compress: false } as const;

  app.removeAllContentTypeParsers();
  // Leaves every body unread, whatever its type, so that a handler can check the signature and
  // length first and then stream it.
  app.addContentTypeParser("*", (_request, bytes, done) => done(null, bytes));
  app.setErrorHandler(replyWithStorageError);
  // Set before anything can fail, so that a web app on another origin can read refusals too.
  app.addHook("onRequest", async (request, reply) => {
    reply.headers({
      "access-control-allow-origin": "*",
      "access-control-allow-methods": "GET, HEAD, PUT, POST, DELETE",
      "access-control-allow-headers": request.headers["access-control-request-headers"] ?? "*",
      "access-control-expose-headers": "ETag",
      "access-control-max-age": 86_400,
    });
  });

  // Browsers send this preflight without a signature, so it must not ask for one.
  app.options(path, (_request, reply) => reply.code(204).send());

  app.head(path, (request: ObjectRequest, reply) => {
    const object = storage.get(keyIn(request));
    return describe(reply, object).header("content-length", object.size).send();
  });

  app.get(path, uncompressed, (request: ObjectRequest, reply) => {
    // Only a missing `uploadId` means a plain read. With one, even an empty one, the request asks
    // for the parts of an unfinished upload and must be signed.
    const uploadId = queryOf(request).get("uploadId");
    if (uploadId === null) {
      const key = keyIn(request);
      const place = wishedPlace(request);
      return place
        ? sendNarrowed(reply, key, place)
        : sendObject(reply, key, request.headers.range);
    }
    const parts = storage.partsOf(ownKeyIn(request), uploadId);
    const Part = parts.map(({ number, etag, size }) => ({
      PartNumber: number,
      ETag: `"${etag}"`,
      Size: size,
    }));
    return sendXml(reply, { ListPartsResult: { UploadId: uploadId, IsTruncated: "false", Part } });
  });

  app.put(path, async (request: ObjectRequest, reply) => {
    const key = ownKeyIn(request);
    const query = queryOf(request);
    // Nothing is read yet: the stream starts when the storage asks for bytes. This line also makes
    // sure that the length is a whole number before the room is reckoned with it.
    const bytes = bodyOf(request, LARGEST_BODY_BYTES);
    const uploadId = query.get("uploadId");
    // The room is held for the announced length until the storage is done, so several uploads at
    // once can't each count on the same free bytes. If there is none, the refusal comes before the
    // body is read.
    const { etag } = await storage.room.take(uploaderOf(key), lengthOf(request), async () =>
      uploadId === null
        ? storage.put(key, typeOf(request), bytes)
        : storage.putPart(key, uploadId, partNumberIn(query), bytes),
    );
    return reply.header("etag", `"${etag}"`).send();
  });

  app.post(path, async (request: ObjectRequest, reply) => {
    const key = ownKeyIn(request);
    const query = queryOf(request);
    if (query.has("uploads")) {
      const UploadId = await storage.begin(key, typeOf(request));
      return sendXml(reply, {
        InitiateMultipartUploadResult: { Bucket: bucket, Key: key, UploadId },
      });
    }
    // Without `uploads`, the body names the parts that make up the file.
    const parts = namedPartsIn(await text(bodyOf(request, LARGEST_LIST_BYTES)));
    const { etag } = await storage.complete(key, query.get("uploadId") ?? "", parts);
    return sendXml(reply, {
      CompleteMultipartUploadResult: { Bucket: bucket, Key: key, ETag: `"${etag}"` },
    });
  });

  app.delete(path, async (request: ObjectRequest, reply) => {
    // Ends an unfinished upload. No route here calls the storage's `delete` for a finished file.
    await storage.abort(ownKeyIn(request), queryOf(request).get("uploadId") ?? "");
    return reply.code(204).send();
  });

  function keyIn({ params }: ObjectRequest): string {
    if (params.bucket !== bucket) throw new Refusal(404, "存储空间不存在", "NoSuchBucket");
    const key = params["*"];
    // Answers as if the file didn't exist, for writes too, since `ownKeyIn` starts here.
    if (key.startsWith(FACES)) throw new Refusal(404, "文件不存在", "NoSuchKey");
    return key;
  }

  function ownKeyIn(request: ObjectRequest): string {
    const { method, headers } = request;
    const key = keyIn(request);
    // The signature is checked against the key as decoded by the router, so `checkSignature`
    // encodes it again where the format needs that.
    const signed = { method, headers, bucket, key, query: queryOf(request) };
    const { folder } = checkSignature(signed, keys, clock());
    // The folder comes from the temporary key, not from the request. It is compared as a mere
    // prefix, so it has to end with a slash to keep `uploads/1` apart from `uploads/12`.
    if (!key.startsWith(folder) || key.length > LONGEST_KEY)
      throw new Refusal(403, "无权访问", "AccessDenied");
    return key;
  }

  async function sendNarrowed(reply: FastifyReply, key: string, place: Size) {
    // The stored small copy will do if both wished sides are at most 480: 480 by 300 takes it, 600
    // by 300 doesn't. Otherwise a narrowed copy is tried, and last the original.
    const small = Math.max(place.width, place.height) <= SMALL_SIDE && storage.smallCopyOf(key);
    if (small) return sendObject(reply, small);
    const copy = await copies.of(key, place);
    if (!copy) return sendObject(reply, key);
    return reply
      .type("image/webp")
      .header("cache-control", cachingOf(storage.get(key)))
      .send(copy);
  }

  function sendObject(reply: FastifyReply, key: string, range = ""): FastifyReply {
    const object = storage.get(key);
    const { size } = object;
    describe(reply, object);
    const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(range) ?? [];
    // Without a usable range the whole file goes out with status 200. That includes lists of
    // several ranges, which the pattern doesn't match.
    if (!from && !to) return reply.header("content-length", size).send(storage.read(key));

    // Of 1000 bytes, "bytes=200-299" gives 200 to 299, "bytes=-100" the last hundred, 900 to 999,
    // and "bytes=990-2000" is cut to 990 to 999.
    const start = from ? Number(from) : Math.max(size - Number(to), 0);
    const end = from && to ? Math.min(Number(to), size - 1) : size - 1;
    // A start at or past the end comes here, as does any range of an empty file. The header tells
    // the client the real size.
    if (start > end) {
      reply.header("content-range", `bytes */${size}`);
      throw new Refusal(416, "范围无效", "InvalidRange");
    }
    return reply
      .code(206)
      .header("content-range", `bytes ${start}-${end}/${size}`)
      .header("content-length", end - start + 1)
      .send(storage.read(key, { start, end }));
  }
}

/** Keeps uploaded pictures out of the browser's cache, as they may belong to a private chat. */
function cachingOf({ id, type }: StoredObject): string {
  // Uploaded videos and sounds may be cached, as may all that lies outside the uploads.
  return id.startsWith(UPLOADS) && type.startsWith("image/") ? "no-store" : A_MONTH;
}

function describe(reply: FastifyReply, object: StoredObject): FastifyReply {
  const { type, etag } = object;
  // `nosniff` keeps the browser from guessing another type than the one named here.
  const isMedia = MEDIA_TYPE.test(type);
  return reply.headers({
    "content-type": isMedia ? type : "application/octet-stream",
    "content-disposition": isMedia ? "inline" : "attachment",
    "x-content-type-options": "nosniff",
    "accept-ranges": "bytes",
    "cache-control": cachingOf(object),
    etag: `"${etag}"`,
  });
}

function sendXml(reply: FastifyReply, elements: Parameters<typeof xml>[0]): FastifyReply {
  return reply.type("application/xml").send(xml(elements));
}

function queryOf({ raw }: FastifyRequest): URLSearchParams {
  // Without a question mark the text is undefined, which gives an empty query.
  return new URLSearchParams(raw.url?.split("?")[1]);
}

function typeOf({ headers }: FastifyRequest): string {
  // `MEDIA_TYPE` knows only lower case, so "Image/PNG" would otherwise be sent as a download.
  return headers["content-type"]?.toLowerCase() ?? "";
}

const lengthOf = ({ headers }: FastifyRequest) => Number(headers["content-length"]);

function bodyOf(request: FastifyRequest, largest: number): Readable {
  const length = lengthOf(request);
  // An absent header gives NaN, so a body sent in chunks without a length is refused.
  if (!Number.isInteger(length)) throw new Refusal(411, "缺少长度", "MissingContentLength");
  if (length > largest) throw new Refusal(400, "内容过大", "EntityTooLarge");
  return Readable.from(bytesOf(request.raw));
}

/** If the bytes can't be stored, the request lives on to be answered. */
async function* bytesOf(request: Readable) {
  for await (const chunk of request.iterator({ destroyOnReturn: false })) yield chunk;
}

function partNumberIn(query: URLSearchParams): number {
  // A missing number becomes 0 and is refused with the rest, as parts count from 1.
  const number = Number(query.get("partNumber"));
  if (Number.isInteger(number) && number >= 1 && number <= MOST_PARTS) return number;
  throw new Refusal(400, "分片编号无效", "InvalidArgument");
}
