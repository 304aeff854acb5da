/*
 * Sets up two cached lists of faces that differ only in storage key and fetch, and puts a changed
 * face into both.
 */
import type { FaceModel } from "../api/FaceModel";
import { getUserAccessibleFaces, getUserFaces } from "../api/faces";
import { CachedList } from "./CachedList";
import { readKeptFace } from "./adapters";

const faceList = (key: `cached_${string}`, fetch: () => Promise<FaceModel[]>) =>
  new CachedList({
    key,
    fetch,
    readItem: readKeptFace,
    // Faces are written as maps, though `readKeptFace` also accepts typed records.
    writeItem: (face) => face.toMap(),
  });

export const ownFaces = faceList("cached_user_faces", getUserFaces);

/** The faces that the signed-in person made or bought. */
export const usableFaces = faceList("cached_user_accessible_faces", getUserAccessibleFaces);

/**
 * The person's own faces are among the usable ones, so changing one list alone would leave the
 * other out of date. If either change fails, the caller gets the failure.
 */
export async function keepOwnFace(face: FaceModel): Promise<void> {
  await Promise.all([ownFaces.put(face), usableFaces.put(face)]);
}
