import { randomUUID } from "node:crypto";
import type { FastifyInstance } from "fastify";
import { acceptFiles } from "../market/acceptFiles";
import type { Account } from "../people/Accounts";
import type { Backend } from "../Backend";
import type { Face } from "../market/Face";
import { Fields } from "../Fields";
import { priceIn } from "../market/Market";
import { Refusal } from "../Refusal";
import { checkImageUrls } from "../market/Uploads";

type OneFace = { Params: { id: string } };

const MOST_IMAGES = 50;
const MOST_ON_OFFER = 200;
const FORM_LIMIT_BYTES = 20 * 1024 * 1024;

/** These calls answer without the usual envelope. */
export function faceRoutes(app: FastifyInstance, backend: Backend): void {
  const { market, uploads } = backend;
  const faces = backend.store.collection<Face>("faces");
  acceptFiles(app, FORM_LIMIT_BYTES);

  app.get("/api/v1/faces/market/public", (request) => {
    const visitor = backend.visitor(request);
    const onOffer = faces.all().filter((face) => face.isPublic);
    return listOf(onOffer.slice(-MOST_ON_OFFER), visitor);
  });

  app.get("/api/v1/faces/user", (request) => {
    const caller = backend.caller(request);
    return listOf(faces.where("ownerId", caller.id), caller);
  });

  app.get("/api/v1/faces/accessible", (request) => {
    const caller = backend.caller(request);
    const usable = faces.all().filter((face) => market.mayUse(face, caller));
    return listOf(usable, caller);
  });

  app.get<OneFace>("/api/v1/faces/:id", (request) => {
    const visitor = backend.visitor(request);
    return recordOf(market.find(faces, request.params.id, visitor), visitor);
  });

  app.post("/api/v1/faces", (request, reply) => {
    const caller = backend.caller(request);
    const { description = "", price = 0, ...details } = detailsIn(new Fields(request.body));
    const now = backend.clock();
    const face = { ...details, description, price, id: randomUUID(), ownerId: caller.id };
    const added: Face = { ...face, createdAt: now, updatedAt: now };
    faces.put(added);
    return reply.code(201).send(recordOf(added, caller));
  });

  app.put<OneFace>("/api/v1/faces/:id", (request) => {
    const caller = backend.caller(request);
    const face = market.findOwn(faces, request.params.id, caller);
    const {
      description = face.description,
      price = face.price,
      ...details
    } = detailsIn(new Fields(request.body));
    return recordOf(change(face, { ...details, description, price }), caller);
  });

  app.post<OneFace>("/api/v1/faces/:id/images", (request) => {
    const caller = backend.caller(request);
    const images = Array.isArray(request.body) ? request.body.filter(Buffer.isBuffer) : [];
    if (images.length === 0) throw new Refusal(400, "请选择图片");
    const face = market.findOwn(faces, request.params.id, caller);
    if (face.imageUrls.length + images.length > MOST_IMAGES)
      throw new Refusal(400, `最多上传${MOST_IMAGES}张图片`);
    return backend.store.transaction(() => {
      const uploaded_urls = images.map((image) => uploads.add(caller.id, image));
      change(face, { imageUrls: [...face.imageUrls, ...uploaded_urls] });
      return { uploaded_urls };
    });
  });

  app.delete<OneFace>("/api/v1/faces/:id/images", (request) => {
    const face = market.findOwn(faces, request.params.id, backend.caller(request));
    const urls = imageUrlsIn(new Fields(request.body));
    const failed_urls = urls.filter((url) => !face.imageUrls.includes(url));
    change(face, { imageUrls: face.imageUrls.filter((url) => !urls.includes(url)) });
    return {
      success_count: urls.length - failed_urls.length,
      failed_count: failed_urls.length,
      failed_urls,
    };
  });

  app.post("/api/v1/faces/market/purchase", (request) => {
    const caller = backend.caller(request);
    const face = market.find(faces, new Fields(request.body).text("face_id", 64), caller);
    // An answer rather than a refusal, as the app counts on it.
    if (market.hasBought(caller, face)) return { success: false, message: "已拥有" };
    market.buy(caller, face, face.name);
    return { success: true, message: "人脸应用成功" };
  });

  /** Pictures that a face no longer shows are gone for good. */
  function change(face: Face, changes: Partial<Face>): Face {
    const changed = { ...face, ...changes, updatedAt: backend.clock() };
    faces.put(changed);
    const dropped = face.imageUrls.filter((url) => !changed.imageUrls.includes(url));
    uploads.remove(face.ownerId, dropped);
    return changed;
  }

  function listOf(found: readonly Face[], visitor: Account | undefined) {
    return { items: found.toReversed().map((face) => recordOf(face, visitor)) };
  }

  function recordOf(face: Face, visitor: Account | undefined) {
    return {
      id: face.id,
      user_id: face.ownerId,
      name: face.name,
      description: face.description,
      tags: face.tags,
      image_urls: face.imageUrls,
      is_public: face.isPublic,
      price: face.price,
      created_at: new Date(face.createdAt).toISOString(),
      updated_at: new Date(face.updatedAt).toISOString(),
      profession: face.profession,
      is_purchased: market.hasBought(visitor, face),
    };
  }
}

function detailsIn(body: Fields) {
  return {
    name: body.text("name", 50),
    description: body.optionalText("description", 1000),
    tags: body.texts("tags", { count: 20, length: 30 }),
    imageUrls: imageUrlsIn(body),
    isPublic: body.flag("is_public", false),
    price: priceIn(body),
  };
}

function imageUrlsIn(body: Fields): string[] {
  const urls = body.texts("image_urls", { count: MOST_IMAGES, length: 2000 });
  checkImageUrls(urls);
  return urls;
}
