import { Destination } from "../../kernel/Destination";
import type { FaceModel } from "../../api/FaceModel";
import type { FaceDetails } from "../../api/faces";

export interface FaceVisit {
  readonly isEdit?: boolean;
  /** The face to edit. */
  readonly faceData?: Pick<FaceModel, "id"> & Partial<FaceDetails>;
}

/** The page on which a person creates a face or edits one of their own. */
export const uploadFacePage = new Destination<FaceVisit>(() => "/director/upload-face");
