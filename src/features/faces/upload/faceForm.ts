import { FaceModel } from "../../../api/FaceModel";
import type { FaceDetails } from "../../../api/faces";
import type { FaceForm } from "../../../api/uploadFacePage";

const DECIMAL = /^(\d+\.?\d*|\.\d+)$/;

export function formOf(face = new FaceModel()): FaceForm {
  const { name, description, tags, isPublic, price } = face;
  return {
    name,
    description,
    tags,
    newTag: "",
    isPublic,
    price: Number.isInteger(price) ? price.toFixed(1) : String(price),
  };
}

/** A tag that was typed counts, also when its writer forgot to add it. */
export function tagsOf({ tags, newTag }: FaceForm): readonly string[] {
  const tag = newTag.trim();
  return tag && !tags.includes(tag) ? [...tags, tag] : tags;
}

export function detailsOf(form: FaceForm): Omit<FaceDetails, "imageUrls"> {
  return {
    name: form.name.trim(),
    description: form.description.trim(),
    tags: tagsOf(form),
    isPublic: form.isPublic,
    price: form.isPublic ? Number(form.price) : undefined,
  };
}

export function nameProblem({ name }: FaceForm): string | undefined {
  return name.trim() ? undefined : "请先填写人脸名称";
}

/** An empty price is free. */
export function priceProblem({ isPublic, price }: FaceForm): string | undefined {
  const text = price.trim();
  if (!isPublic || !text || DECIMAL.test(text)) return undefined;
  return "请输入有效的价格（可以为0表示免费）";
}
