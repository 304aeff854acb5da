import { FaceModel } from "../../../api/FaceModel";
import type { FaceDetails, PrivateFace } from "../../../api/faces";
import type { FaceVisit } from "../uploadFacePage";
import { withTag } from "../../../ui/form/withTag";
import { priceIn } from "../../../ui/form/priceIn";

export interface FaceForm extends Pick<FaceModel, "name" | "description" | "tags" | "isPublic"> {
  /** A tag that is typed but not added yet. */
  readonly newTag: string;
  /** In yuan. */
  readonly price: string;
}

/** A request for a new face that may have reached the server. */
export interface FaceCreation {
  readonly details: PrivateFace;
  readonly once: string;
}

export interface UnsentFace extends Pick<FaceVisit, "faceData"> {
  readonly form: FaceForm;
  readonly creation?: FaceCreation | undefined;
  /** The paths of the phone's copies of pictures that still have to be uploaded. */
  readonly waiting: readonly string[];
}

/** How many characters the server accepts in a tag. */
export const LONGEST_TAG = 30;

export function formOf(face = new FaceModel()): FaceForm {
  const { name, description, tags, isPublic, price } = face;
  return {
    name,
    description,
    tags,
    newTag: "",
    isPublic,
    // A face that isn't on offer any more keeps its last price.
    price: isPublic || price > 0 ? priceText(price) : "",
  };
}

const priceText = (price: number) => (Number.isInteger(price) ? price.toFixed(1) : String(price));

/** The added tags and the typed one, which the person may have forgotten to add. */
export const tagsOf = ({ tags, newTag }: FaceForm) => withTag(tags, newTag);

export function detailsOf(form: FaceForm): Omit<FaceDetails, "imageUrls"> {
  return {
    name: form.name.trim(),
    description: form.description.trim(),
    tags: tagsOf(form),
    isPublic: form.isPublic,
    price: form.isPublic ? priceIn(form.price) : undefined,
  };
}

export function nameProblem({ name }: FaceForm): string | undefined {
  return name.trim() ? undefined : "请先填写人脸名称";
}

export function priceProblem({ isPublic, price }: FaceForm): string | undefined {
  if (!isPublic || !Number.isNaN(priceIn(price))) return undefined;
  return "请输入有效的价格（可以为0表示免费）";
}
