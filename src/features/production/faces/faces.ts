import type { FaceModel } from "../../../api/FaceModel";
import type { CharacterModel } from "../../../api/scripts/CharacterModel";
import { ownFaces, usableFaces } from "../../../saved/faceLists";

/** A character with the face that its pictures keep. */
export interface CastMember {
  readonly name: string;
  readonly faceUrl: string;
}

export async function loadFaces(): Promise<void> {
  await Promise.all([ownFaces.load(), usableFaces.load()]);
}

/** The person's own faces, then those that they may use. */
export function availableFaces(): FaceModel[] {
  const faces = [...ownFaces.items, ...usableFaces.items];
  return [...new Map(faces.map((face) => [face.id, face])).values()];
}

export function findFaces(characters: readonly CharacterModel[]): CastMember[] {
  const faces = new Map(availableFaces().map((face) => [face.id, face]));
  return characters.flatMap(({ name, faceId = "" }) => {
    const faceUrl = faces.get(faceId)?.imageUrls[0];
    return name.trim() && faceUrl ? [{ name, faceUrl }] : [];
  });
}
