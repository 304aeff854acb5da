/*
 * Answers the calls around faces: listing, reading, making and changing them, adding and removing
 * their pictures, and buying one. Handlers look a face up for the visitor, or as the caller's own
 * where it is to be changed, and build replies with `recordOf`, which picks the images this
 * visitor gets. New and changed faces pass through the same reader, `detailsIn`. Uploads are split
 * into buffers by a parser registered here, before the upload handler runs.
 */
import type { FastifyInstance, FastifyRequest } from "fastify";
import type { Account } from "../people/Accounts";
import type { Backend } from "../Backend";
import type { Face, FaceDetails } from "../market/Face";
import { MOST_FACE_IMAGES, offeredOf } from "../market/Faces";
import { Fields } from "../Fields";
import { commit } from "../honourRepeats";
import { priceIn } from "../market/priceIn";
import { flawed, Refusal } from "../Refusal";
import { checkImageUrls } from "../media/checkImageUrls";
import { buyWare } from "./purchases";

type OneFace = { Params: { id: string } };

const FORM_LIMIT_BYTES = 20 * 1024 * 1024;
const BLANK_LINE = "\r\n\r\n";

/** These calls answer without the usual envelope, which `ok` makes. */
export function faceRoutes(app: FastifyInstance, backend: Backend): void {
  const { faces, market } = backend;
  const form = { parseAs: "buffer", bodyLimit: FORM_LIMIT_BYTES } as const;
  // The parser belongs to the whole `app` instance: a form sent to another of its routes also
  // arrives as an array of buffers. The larger limit holds for forms alone.
  app.addContentTypeParser("multipart/form-data", form, filesIn);

  app.get("/api/v1/faces/market/public", (request) => {
    const visitor = backend.visitor(request);
    // The market shows only what is on offer, even to buyers who still have a removed picture.
    const items = faces.onOffer(visitor);
    return { items: items.map((face) => recordOf(face, visitor, offeredOf(face))) };
  });

  app.get("/api/v1/faces/user", (request) => {
    const caller = backend.caller(request);
    return listOf(faces.madeBy(caller), caller);
  });

  app.get("/api/v1/faces/accessible", (request) => {
    const caller = backend.caller(request);
    return listOf(faces.usableBy(caller), caller);
  });

  app.get<OneFace>("/api/v1/faces/:id", (request) => {
    const visitor = backend.visitor(request);
    return recordOf(faces.find(request.params.id, visitor), visitor);
  });

  app.post("/api/v1/faces", (request, reply) => {
    const caller = backend.caller(request);
    const details = detailsIn(new Fields(request.body), { description: "", price: 0 });
    // Comes after the details are read, so a body that is refused takes nothing from the caller's
    // pace.
    market.pace.take(caller.id);
    reply.code(201);
    return recordOf(faces.add(caller, details), caller);
  });

  app.put<OneFace>("/api/v1/faces/:id", async (request) => {
    const caller = backend.caller(request);
    const face = faces.findOwn(request.params.id, caller);
    // Lays the request's changes over the present record, so that `{ price: 5 }` keeps name, tags
    // and the rest. The face's own `imageUrls` are passed in because the result is stored again;
    // the default would be the selection made for a visitor. Other names in the body have no
    // effect, as `detailsIn` reads its own fields only.
    const body = { ...recordOf(face, caller, face.imageUrls), ...changesIn(request.body) };
    const details = detailsIn(new Fields(body), face);
    // A change that leaves the face private doesn't count towards the pace.
    if (details.isPublic) market.pace.take(caller.id);
    return recordOf(await faces.change(face, details), caller);
  });

  app.post<OneFace>("/api/v1/faces/:id/images", async (request, reply) => {
    const caller = backend.caller(request);
    // Any body other than a form holds no buffers, so it ends in the refusal below.
    const images = Array.isArray(request.body) ? request.body.filter(Buffer.isBuffer) : [];
    if (images.length === 0) throw new Refusal(400, "请选择图片");
    const face = faces.findOwn(request.params.id, caller);
    // The part that has to be awaited is done first; `add` then runs without a pause inside
    // `commit`.
    const add = await faces.prepareImages(face, images);
    return commit(backend, reply, () => ({ uploaded_urls: add() }));
  });

  app.delete<OneFace>("/api/v1/faces/:id/images", async (request) => {
    const face = faces.findOwn(request.params.id, backend.caller(request));
    const urls = faces.placesIn(face, imageUrlsIn(new Fields(request.body)));
    // Pictures the face doesn't have are reported, and the others are removed all the same: of
    // three places with one unknown, `success_count` is 2 and `failed_count` 1.
    const failed_urls = urls.filter((url) => !face.imageUrls.includes(url));
    await faces.change(face, { imageUrls: face.imageUrls.filter((url) => !urls.includes(url)) });
    return {
      success_count: urls.length - failed_urls.length,
      failed_count: failed_urls.length,
      failed_urls,
    };
  });

  app.post("/api/v1/faces/market/purchase", (request) => {
    const caller = backend.caller(request);
    const face = faces.find(new Fields(request.body).text("face_id", 64), caller);
    // A refusal: the app knows it by `success: false`, whatever the status.
    if (market.hasBought(caller, face)) return { success: false, message: "已拥有" };
    return {
      success: true,
      message: "人脸应用成功",
      ...buyWare(backend, request, face, face.name),
    };
  });

  function listOf(found: readonly Face[], visitor: Account) {
    return { items: found.map((face) => recordOf(face, visitor)) };
  }

  // Callers pass `pictures` where the visitor's own selection would be wrong: the market shows
  // what is on offer, and a change needs the full list.
  function recordOf(
    face: Face,
    visitor: Account | undefined,
    pictures = faces.picturesFor(visitor, face),
  ) {
    return {
      id: face.id,
      user_id: face.ownerId,
      name: face.name,
      description: face.description,
      tags: face.tags,
      image_urls: pictures,
      is_public: face.isPublic,
      price: face.price,
      created_at: new Date(face.createdAt).toISOString(),
      updated_at: new Date(face.updatedAt).toISOString(),
      profession: face.profession,
      is_purchased: market.hasBought(visitor, face),
    };
  }
}

/** If the request names the `changed` fields, all others are ignored. */
function changesIn(body: unknown): object {
  // `Object` turns null or a missing body into an empty object, which can be taken apart without
  // an error.
  const { changed, ...details } = Object(body);
  if (!Array.isArray(changed)) return details;
  // With `changed: ["price"]`, a name sent along is dropped. A field that is named but not sent is
  // absent here too, and so keeps its present value.
  return Object.fromEntries(Object.entries(details).filter(([name]) => changed.includes(name)));
}

/**
 * `usual` stands in for a missing description or price: blank and 0 for a new face, the present
 * values for a change.
 */
function detailsIn(body: Fields, usual: Pick<FaceDetails, "description" | "price">): FaceDetails {
  return {
    name: body.text("name", 200),
    description: body.optionalText("description", 5000) ?? usual.description,
    tags: body.texts("tags", { count: 50, length: 30 }),
    imageUrls: imageUrlsIn(body),
    isPublic: body.flag("is_public", false),
    price: priceIn(body) ?? usual.price,
  };
}

function imageUrlsIn(body: Fields): string[] {
  // Adding and removing share this check, so one request can name at most as many pictures as a
  // face may have.
  const urls = body.texts("image_urls", { count: MOST_FACE_IMAGES, length: 2000 });
  checkImageUrls(urls);
  return urls;
}

/** As the standard of forms has it. Searching for a very long one would take seconds. */
const LONGEST_BOUNDARY = 70;

/** `Response.formData` would hold up the server for minutes if a form had many small parts. */
async function filesIn({ headers }: FastifyRequest, body: Buffer<ArrayBuffer>): Promise<Buffer[]> {
  // Leaves out quotes and anything after a semicolon: `boundary="edge"; x=1` gives `edge`.
  const boundary = /boundary="?([^";]+)/.exec(headers["content-type"] ?? "")?.[1];
  if (!boundary || boundary.length > LONGEST_BOUNDARY) throw flawed("no form");
  const files: Buffer[] = [];
  let headEnd = body.indexOf(BLANK_LINE);
  // Goes from part to part: a blank line ends the head, and the content runs up to the line break
  // before the next boundary. Heads are skipped unread, so each part counts as a file.
  while (headEnd >= 0) {
    const start = headEnd + BLANK_LINE.length;
    const end = body.indexOf(`\r\n--${boundary}`, start);
    // A content without a boundary after it means the form was cut short. The count is checked
    // before adding, so exactly `MOST_FACE_IMAGES` parts pass, and the next one stops the walk at
    // once.
    if (end < 0 || files.length === MOST_FACE_IMAGES) throw flawed("no form");
    // A view of the body, not a copy: the files share its memory and keep it alive.
    files.push(body.subarray(start, end));
    // Searching on from `end` passes over blank lines inside the file. After the closing boundary
    // there is normally none left, which ends the loop.
    headEnd = body.indexOf(BLANK_LINE, end);
  }
  return files;
}
