import type { Ware } from "./Market";

/** A set of pictures of one person, which generated shots can follow. */
export interface Face extends Ware {
  readonly name: string;
  readonly description: string;
  readonly tags: readonly string[];
  readonly imageUrls: readonly string[];
  /**
   * Pictures added since the owner last put the face on offer. Only the owner sees them until the face is put
   * on offer again.
   */
  readonly unofferedUrls?: readonly string[];
  /** Pictures that only earlier buyers still see, in the order of their removal. */
  readonly removedPictures?: readonly RemovedPicture[];
  readonly profession?: string;
  readonly createdAt: number;
  readonly updatedAt: number;
}

/** A picture that the seller has removed. It stays for those who had bought the face by then. */
export interface RemovedPicture {
  /** A new address, which only these buyers are told, as others may know the former one. */
  readonly url: string;
  /**
   * The picture's place among those on offer. Generated shots follow the first picture of a face, so the
   * first must stay the first.
   */
  readonly index: number;
  readonly buyerIds: readonly string[];
}

/** What the owner of a face can set. */
export type FaceDetails = Pick<
  Face,
  "name" | "description" | "tags" | "imageUrls" | "isPublic" | "price"
>;
