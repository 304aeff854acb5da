/*
 * Lists, creates, changes and sells faces over the server's face routes. Details go out through
 * `bodyOf`, which gives them the server's field names, and faces come back as `FaceModel` by way
 * of `readFace` or `fetchFaces`. A new face starts private and without a price; `updateFace` is
 * the way to offer it. Calls that change something carry a `once` key from the caller.
 */
import { compareStructural } from "mobx";
import type { Decision } from "../kernel/Decision";
import { RecordReader } from "../kernel/RecordReader";
import { ApiError, passIfGone } from "./ApiError";
import { FaceModel } from "./FaceModel";
import type { PlainFile } from "./PlainFile";
import { bodyOfTerms, type PurchaseTerms, type Receipt, receiptOf } from "./purchases";
import { requestRecord, requestReply, segment } from "./request";

export interface FaceDetails extends Pick<
  FaceModel,
  "name" | "description" | "tags" | "imageUrls" | "isPublic"
> {
  /** In yuan. */
  readonly price?: number | undefined;
}

export type PrivateFace = Omit<FaceDetails, "isPublic" | "price">;

const FACES = "/api/v1/faces";
const UPLOAD_TIMEOUT_MS = 120_000;

/**
 * The faces count as public because of the list they are in, whatever their records say.
 */
export async function getPublicFaces(): Promise<FaceModel[]> {
  const faces = await fetchFaces("market/public");
  return faces.map((face) => face.copyWith({ isPublic: true }));
}

export function getUserFaces(): Promise<FaceModel[]> {
  return fetchOwnFaces("user");
}

/** The person's own faces and those they bought. */
export function getUserAccessibleFaces(): Promise<FaceModel[]> {
  return fetchOwnFaces("accessible");
}

export async function getFace(id: string): Promise<FaceModel> {
  return readFace(await requestReply("GET", pathOf(id)));
}

export async function createFace(details: PrivateFace, once: string): Promise<FaceModel> {
  // The later fields override the spread ones: an empty description goes out as null, and the
  // price is null even if the caller's object has one.
  const body = {
    ...bodyOf({ ...details, isPublic: false }),
    description: details.description || null,
    price: null,
  };
  const options = { body, once, followsRedirect: true };
  return readFace(await requestReply("POST", FACES, options));
}

/** Some servers change only the fields named in `changed`. */
export async function updateFace(
  known: FaceModel,
  details: FaceDetails,
  once: Decision,
): Promise<FaceModel> {
  // Both sides go through `bodyOf`, so they compare under the same names. If just the name
  // differs, `changed` is ["name"]; the body still has all the fields. Lists compare in order, so
  // rearranged pictures count as a change.
  const former: Record<string, unknown> = bodyOf(known);
  const body = bodyOf(details);
  const changed = Object.entries(body)
    .filter(([name, value]) => !compareStructural(value, former[name]))
    .map(([name]) => name);
  const options = { body: { ...body, changed }, once };
  return readFace(await requestReply("PUT", pathOf(known.id), options));
}

export async function uploadFaceImage(id: string, image: PlainFile, once: string): Promise<string> {
  const options = { files: [image], once, timeoutMs: UPLOAD_TIMEOUT_MS };
  const reply = new RecordReader(await requestReply("POST", `${pathOf(id)}/images`, options));
  // Takes the first of the listed addresses, or a single one from either of two fields; an empty
  // text counts as missing.
  const url = reply.texts("uploaded_urls")[0] || reply.filledText("image_url", "url");
  if (!url) throw new ApiError("图片上传失败，请重试");
  return url;
}

/** Fails if even one picture wasn't deleted. The others may be gone by then, so fetch the face again. */
export async function deleteFaceImages(
  id: string,
  imageUrls: readonly string[],
  once: Decision,
): Promise<void> {
  const options = { body: { face_id: id, image_urls: imageUrls }, once };
  const reply = new RecordReader(await requestReply("DELETE", `${pathOf(id)}/images`, options));
  const failed = reply.integer("failed_count");
  if (failed > 0) throw new ApiError(`${failed}张图片删除失败`);
}

export function purchaseFace(id: string, terms: PurchaseTerms, once: string): Promise<Receipt> {
  const options = { body: { face_id: id, ...bodyOfTerms(terms) }, once };
  return receiptOf(requestRecord("POST", `${FACES}/market/purchase`, options));
}

const pathOf = (id: string) => `${FACES}/${segment(id)}`;

/**
 * `list` goes into the path as it stands, slash included, as in "market/public".
 */
async function fetchFaces(list: string): Promise<FaceModel[]> {
  const reply = new RecordReader(await requestReply("GET", `${FACES}/${list}`));
  return reply.list("items", FaceModel.fromMap);
}

/** Some servers send a 404 if the person has no faces. */
const fetchOwnFaces = async (list: string): Promise<FaceModel[]> =>
  (await fetchFaces(list).catch(passIfGone)) ?? [];

/**
 * Accepts the face wrapped, as in {face: {...}}, or as the reply itself.
 */
function readFace(reply: unknown): FaceModel {
  const record = new RecordReader(reply);
  return FaceModel.fromMap(record.value("face") ? record.inner("face") : record);
}

/** An emptied description must stay "": without the field, the server would keep the old text. */
function bodyOf({ name, description, tags, imageUrls, isPublic, price }: FaceDetails) {
  return { name, description, tags, image_urls: imageUrls, is_public: isPublic, price };
}
