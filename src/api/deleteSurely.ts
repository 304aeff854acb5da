import { MOST_PAGES_SOUGHT, type Page } from "../kernel/PagedList";
import { isGone, isPassing } from "./ApiError";
import { askTwice } from "./askTwice";
import { lookAfter } from "./lookAfter";

/**
 * After some failures, such as a lost answer, `isThere` checks whether the thing is gone all the same. Gives
 * false if `remove` found nothing to delete.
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
    if (await lookAfter(failure, isThere)) throw failure;
    return isPassing(failure);
  }
}

/** If there are too many pages, the item counts as listed. */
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
