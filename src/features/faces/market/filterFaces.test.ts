/*
 * Checks filterFaces with a table of search, category, filters and the names expected, in their
 * order.
 */
import { expect, it } from "vitest";
import { FaceModel } from "../../../api/FaceModel";
import { ALL_FACES, type Category, type FaceFilter, filterFaces } from "./filterFaces";

const face = (name: string, fields: Partial<FaceModel> = {}) =>
  new FaceModel({ id: name, userId: "maker", name, isPublic: true, ...fields });

/**
 * The dates 1, 3, 2 differ from the order here, so sorting by newest shows: 阿蘅, 周念, Star. The tag
 * "古风风格" tells a category, which needs the whole tag, from a search, which is content with a part.
 */
const FACES = [
  face("Star", { tags: ["古风", "冷峻"], createdAt: new Date(1) }),
  face("阿蘅", { tags: ["古风风格"], description: "药铺里的姑娘", createdAt: new Date(3) }),
  face("周念", { tags: ["现代"], isPublic: false, createdAt: new Date(2) }),
];

// "风 冷" finds only Star, because each word must match: 阿蘅 has the first but not the second.
it.each<[string, Category, FaceFilter[], string[]]>([
  ["", ALL_FACES, [], ["Star", "阿蘅", "周念"]],
  ["", "古风", [], ["Star"]],
  ["古风", ALL_FACES, [], ["Star", "阿蘅"]],
  [" sTAR ", ALL_FACES, [], ["Star"]],
  ["风 冷", ALL_FACES, [], ["Star"]],
  ["药铺", "古风", [], []],
  ["", ALL_FACES, ["最新"], ["阿蘅", "周念", "Star"]],
  ["", ALL_FACES, ["公开"], ["Star", "阿蘅"]],
])("finds %j in %s with %j", (searchQuery, category, filters, names) => {
  const found = filterFaces(FACES, { searchQuery, category, filters: new Set(filters) });
  expect(found.map(({ name }) => name)).toEqual(names);
});
