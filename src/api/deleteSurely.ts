import { MOST_PAGES_SOUGHT, type Page } from "../kernel/PagedList";
import { isGone, isPassing, UnclearError } from "./ApiError";
import { askTwice } from "./askTwice";

/**
 * Deletes something, and tells whether it was there. After a lost answer or a 404, `isThere` checks whether
 * it is really gone.
 */
export async function deleteSurely(
  remove: () => Promise<unknown>,
  isThere: () => Promise<boolean>,
): Promise<boolean> {
  try {
    await askTwice(remove);
    return true;
  } catch (failure) {
    if (!isGone(failure) && !isPassing(failure)) throw failure;
    const isLeft = await isThere().catch(() => {
      throw new UnclearError();
    });
    if (isLeft) throw failure;
    return isPassing(failure);
  }
}

/** Looks for an item in a list, page by page. If there are too many pages, the item counts as listed. */
export async function isListed<Item>(
  fetchPage: (page: number) => Promise<Page<Item>>,
  isMeant: (item: Item) => boolean,
): Promise<boolean> {
  for (let page = 1; page <= MOST_PAGES_SOUGHT; page++) {
    const { items, hasMore } = await fetchPage(page);
    if (items.some(isMeant)) return true;
    if (!hasMore) return false;
  }
  return true;
}
