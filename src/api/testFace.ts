import type { FaceModel } from "./FaceModel";
import { createFace, type FaceDetails, updateFace, uploadFaceImage } from "./faces";
import { decided } from "./testDecision";
import { plainFile } from "./testPlainFile";

/**
 * Makes a face for the signed-in person in the same steps as the app: the face, then a photo, then the rest.
 */
export async function makeFace(details: Omit<FaceDetails, "imageUrls">): Promise<FaceModel> {
  const face = await createFace({ ...details, imageUrls: [] }, crypto.randomUUID());
  const url = await uploadFaceImage(face.id, plainFile("GIF89a", "a.gif"), crypto.randomUUID());
  return updateFace(face, { ...details, imageUrls: [url] }, decided());
}
