/*
 * Joins the person's own faces and the usable ones into one list, and matches them with
 * characters.
 */
import { makeAutoObservable } from "mobx";
import { messageOf } from "../../../api/ApiError";
import type { FaceModel } from "../../../api/FaceModel";
import type { CharacterModel } from "../../../api/scripts/CharacterModel";
import { ownFaces, usableFaces } from "../../../saved/faceLists";

export interface CastMember {
  readonly name: string;
  readonly faceUrl: string;
}

/**
 * Rejects as soon as one list fails, though the other may still arrive.
 */
export async function loadFaces(): Promise<void> {
  await Promise.all([ownFaces.load(), usableFaces.load()]);
}

/**
 * Removes duplicates by id. The first one sets the position, the last one the content: own A, B
 * and usable B, C give A, B, C with the usable B.
 */
export function availableFaces(): FaceModel[] {
  const faces = [...ownFaces.items, ...usableFaces.items];
  return [...new Map(faces.map((face) => [face.id, face])).values()];
}

/**
 * Leaves out characters with a blank name or without a face picture, so the result can be shorter
 * than the input.
 */
export function findFaces(characters: readonly CharacterModel[]): CastMember[] {
  const faces = new Map(availableFaces().map((face) => [face.id, face]));
  return characters.flatMap(({ name, faceId = "" }) => {
    const faceUrl = faces.get(faceId)?.imageUrls[0];
    return name.trim() && faceUrl ? [{ name, faceUrl }] : [];
  });
}

export class FaceLoader {
  isLoading = false;
  problem = "";

  constructor() {
    makeAutoObservable(this);
  }

  async load(): Promise<void> {
    this.isLoading = true;
    this.problem = "";
    await loadFaces().then(
      () => this.end(),
      (error: unknown) => this.end(messageOf(error)),
    );
  }

  private end(problem = ""): void {
    this.isLoading = false;
    this.problem = problem;
  }
}
