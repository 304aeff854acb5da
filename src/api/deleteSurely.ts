import { MOST_PAGES_SOUGHT, type Page } from "../kernel/PagedList";
import { isGone, isPassing, UnclearError } from "./ApiError";
import { askTwice } from "./askTwice";

/**
 * Deletes something, and tells whether it was there. Only a look shows what has become of it where the answers
 * were lost, or the server doesn't find it: another device may have been quicker, or the server lacks the call.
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
