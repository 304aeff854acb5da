import type { Ware } from "./Market";

/** A set of pictures of one person. */
export interface Face extends Ware {
  readonly name: string;
  readonly description: string;
  readonly tags: readonly string[];
  readonly imageUrls: readonly string[];
  /** Pictures that only the owner sees until the face is next put on offer. */
  readonly unofferedUrls?: readonly string[];
  readonly removedPictures?: readonly RemovedPicture[];
  readonly profession?: string;
  readonly createdAt: number;
  readonly updatedAt: number;
}

/** A picture that the seller has removed. It stays for those who had bought the face by then. */
export interface RemovedPicture {
  /** A new address, which only the buyers in `buyerIds` get. */
  readonly url: string;
  /** The picture's place among those on offer. */
  readonly index: number;
  readonly buyerIds: readonly string[];
}

export type FaceDetails = Pick<
  Face,
  "name" | "description" | "tags" | "imageUrls" | "isPublic" | "price"
>;
