import { MOST_PAGES_SOUGHT, type Page } from "../kernel/PagedList";
import { isGone } from "./ApiError";
import { askTwice } from "./askTwice";

/**
 * Deletes something, and tells whether it was there. A server that doesn't find it may lack the call itself: only
 * a look shows whether another device was quicker, or an earlier try whose answer was lost.
 */
export async function deleteSurely(
  remove: () => Promise<unknown>,
  isThere: () => Promise<boolean>,
): Promise<boolean> {
  try {
    await askTwice(remove);
    return true;
  } catch (failure) {
    if (!isGone(failure) || (await isThere())) throw failure;
    return false;
  }
}

/** Whether a list has what is meant. It counts as there until the list has ended without it. */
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
