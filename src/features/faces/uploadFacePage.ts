import { Destination } from "../../kernel/Destination";
import type { FaceModel } from "../../api/FaceModel";
import type { FaceDetails } from "../../api/faces";

export interface FaceVisit {
  readonly isEdit?: boolean;
  /** The face to edit. After a reload, this may also be a new face that the server already has. */
  readonly faceData?: Pick<FaceModel, "id"> & Partial<FaceDetails>;
}

export const uploadFacePage = new Destination<FaceVisit>(() => "/director/upload-face");
