import type { Ware } from "./Market";

/** A set of pictures of one person, which generated shots can follow. */
export interface Face extends Ware {
  readonly name: string;
  readonly description: string;
  readonly tags: readonly string[];
  readonly imageUrls: readonly string[];
  /** Those that were added since the owner last put the face on offer: for them alone, until they do so again. */
  readonly unofferedUrls?: readonly string[];
  /** In the order of their removal. */
  readonly removedPictures?: readonly RemovedPicture[];
  readonly profession?: string;
  readonly createdAt: number;
  readonly updatedAt: number;
}

/** The seller has taken it away, and it stays for those who had bought the face by then. */
export interface RemovedPicture {
  /** Another than before, which only they are told. */
  readonly url: string;
  /** Where it stood among those on offer: shots follow a face's first picture, which must stay the first. */
  readonly index: number;
  readonly buyerIds: readonly string[];
}

/** What its owner says about a face. */
export type FaceDetails = Pick<
  Face,
  "name" | "description" | "tags" | "imageUrls" | "isPublic" | "price"
>;
