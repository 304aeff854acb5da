/*
 * Makes a face with one picture for tests. The order matters: creating the face without pictures
 * gives the id, the upload needs that id, and the update needs the address from the upload.
 */
import type { FaceModel } from "./FaceModel";
import { createFace, type FaceDetails, updateFace, uploadFaceImage } from "./faces";
import { decided } from "./testDecision";
import { plainFile } from "./testPlainFile";

export async function makeFace(details: Omit<FaceDetails, "imageUrls">): Promise<FaceModel> {
  const face = await createFace({ ...details, imageUrls: [] }, crypto.randomUUID());
  const url = await uploadFaceImage(face.id, plainFile("GIF89a", "a.gif"), crypto.randomUUID());
  return updateFace(face, { ...details, imageUrls: [url] }, decided());
}
