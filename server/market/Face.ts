import type { Ware } from "./Market";

export interface Face extends Ware {
  readonly name: string;
  readonly description: string;
  readonly tags: readonly string[];
  readonly imageUrls: readonly string[];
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
  readonly index: number;
  readonly buyerIds: readonly string[];
}

export type FaceDetails = Pick<
  Face,
  "name" | "description" | "tags" | "imageUrls" | "isPublic" | "price"
>;
