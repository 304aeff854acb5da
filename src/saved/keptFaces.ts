import type { FaceModel } from "../api/FaceModel";
import { getUserAccessibleFaces, getUserFaces } from "../api/faces";
import { KeptList } from "./KeptList";
import { readKeptFace } from "./adapters";

const faceList = (key: `cached_${string}`, fetch: () => Promise<FaceModel[]>) =>
  new KeptList({
    key,
    fetch,
    readItem: readKeptFace,
    writeItem: (face) => face.toMap(),
  });

/** The faces that the signed-in person made. */
export const ownFaces = faceList("cached_user_faces", getUserFaces);

/** Those and the bought ones. */
export const usableFaces = faceList("cached_user_accessible_faces", getUserAccessibleFaces);

/** Shows a face that the person has just made or changed. */
export async function keepOwnFace(face: FaceModel): Promise<void> {
  await Promise.all([ownFaces.put(face), usableFaces.put(face)]);
}
