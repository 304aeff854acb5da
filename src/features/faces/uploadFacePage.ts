import { Destination } from "../../kernel/Destination";
import type { FaceModel } from "../../api/FaceModel";
import type { FaceDetails } from "../../api/faces";

export interface FaceVisit {
  readonly isEdit?: boolean;
  /** One of the person's own. */
  readonly faceData?: Pick<FaceModel, "id"> & Partial<FaceDetails>;
}

/** Where a face is made, and changed later on. */
export const uploadFacePage = new Destination<FaceVisit>(() => "/director/upload-face");
