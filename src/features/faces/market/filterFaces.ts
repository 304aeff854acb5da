/*
 * Narrows a list of faces by search text, category and a public-only switch, and sorts the newest
 * first on request.
 */
import type { FaceModel } from "../../../api/FaceModel";

export const ALL_FACES = "全部";

export const CATEGORIES = [ALL_FACES, "古风", "现代", "校园", "商务", "二次元"] as const;

export type Category = (typeof CATEGORIES)[number];
export type FaceFilter = "公开" | "最新";

interface Search {
  readonly category: Category;
  readonly searchQuery: string;
  readonly filters: ReadonlySet<FaceFilter>;
}

export function filterFaces(
  faces: readonly FaceModel[],
  { category, searchQuery, filters }: Search,
): readonly FaceModel[] {
  // Blank input becomes "", which is part of any text, so it lets every face through.
  const words = searchQuery.trim().toLowerCase();
  const meant = faces.filter(
    (face) =>
      textsOf(face).some((text) => text.toLowerCase().includes(words)) &&
      (category === ALL_FACES || face.tags.includes(category)) &&
      (face.isPublic || !filters.has("公开")),
  );
  // `toSorted` returns a copy, so the caller's readonly list keeps its order.
  return filters.has("最新") ? meant.toSorted(newestFirst) : meant;
}

const textsOf = ({ name, description, tags }: FaceModel) => [name, description, tags.join(" ")];

const newestFirst = (a: FaceModel, b: FaceModel) => b.createdAt.getTime() - a.createdAt.getTime();
