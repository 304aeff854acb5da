/*
 * Gathers the pictures and other media of an earlier work, to use them again. Places in the recipe
 * are combined with the copies noted for the work's address, then each copy is looked up in the
 * current list.
 */
import { CustomSnackBar } from "../ui/CustomSnackBar";
import { ownCopies } from "../upload/ownCopies";
import { mapMedia, type RunMedia } from "./GenerationJob";
import type { WorkKind } from "./GenerationModel";
import { type Recipe, readRecipe } from "./recipe";

interface Work {
  readonly kind: WorkKind;
  readonly url?: string;
  readonly recipe: Recipe;
}

export async function findMedia({ kind, url = "", recipe }: Work): Promise<RunMedia> {
  const [copies, used] = await Promise.all([ownCopies.list(), ownCopies.usedFor(url)]);
  const { references, ...named } = readRecipe(recipe).media;
  // An image takes all used copies as references. A video takes just the first, and only if its
  // recipe names no first frame.
  const all: RunMedia =
    kind === "image"
      ? { ...named, references: [...references, ...used] }
      : { references, ...named, firstFrame: named.firstFrame ?? used[0] };
  let isComplete = true;
  const media = mapMedia(all, (place) => {
    const copy = used.includes(place) ? place : ownCopies.pathOf(place);
    // A place that isn't one of the person's copies stays unchanged and doesn't count as deleted.
    if (!copy) return place;
    const found = ownCopies.findIn(copies, copy);
    isComplete &&= found !== undefined;
    return found;
  });
  if (!isComplete) CustomSnackBar.showCenterToast("参考素材已删除，请重新添加");
  return media;
}
