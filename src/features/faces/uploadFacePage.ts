import { Destination } from "../../kernel/Destination";
import type { FaceModel } from "../../api/FaceModel";
import type { FaceDetails } from "../../api/faces";

/** What a person has typed and chosen about a face. */
export interface FaceForm extends Pick<FaceModel, "name" | "description" | "tags" | "isPublic"> {
  /** Typed, but not yet among the others. */
  readonly newTag: string;
  /** In yuan, as typed. */
  readonly price: string;
}

/** A request for a new face that may have reached the server. */
export interface FaceCreation {
  readonly details: FaceDetails;
  readonly once: string;
}

export interface FaceVisit {
  readonly isEdit?: boolean;
  /** One of the person's own. */
  readonly faceData?: Pick<FaceModel, "id"> & Partial<FaceDetails>;
  /** How far the form was filled in when the app was loaded anew. */
  readonly kept?: { readonly form: FaceForm; readonly creation?: FaceCreation | undefined };
}

/** Where a face is made, and changed later on. */
export const uploadFacePage = new Destination<FaceVisit>(() => "/director/upload-face");
