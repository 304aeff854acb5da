import type { Ware } from "./Market";

/** A set of pictures of one person, which generated shots can follow. */
export interface Face extends Ware {
  readonly name: string;
  readonly description: string;
  readonly tags: readonly string[];
  readonly imageUrls: readonly string[];
  readonly profession?: string;
  readonly createdAt: number;
  readonly updatedAt: number;
}

/** What its owner says about a face. */
export type FaceDetails = Omit<Face, "id" | "ownerId" | "profession" | "createdAt" | "updatedAt">;
