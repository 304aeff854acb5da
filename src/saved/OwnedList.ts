import { session } from "../api/Session";
import { bestEffort } from "../kernel/bestEffort";
import { readList, type RecordReader } from "../kernel/RecordReader";
import { GStorage } from "../storage/GStorage";
import { ownedKey } from "../storage/owned";
import type { ListName } from "./lasting";

type Owner = string | undefined;

/** A damaged value such as "x" gives ["x"]. */
const listIn = (stored: unknown): unknown[] => (stored === undefined ? [] : [stored].flat());

export interface ListChange {
  readonly keys: readonly string[];
  /**
   * Gets the values stored under the keys, and gives the new value for the first key. The values of the other
   * keys are deleted.
   */
  readonly edit: (stored: unknown[]) => unknown[];
}

/** Makes all changes or none. */
export function changeLists(changes: readonly ListChange[]): Promise<void> {
  const allKeys = changes.flatMap(({ keys }) => keys);
  return GStorage.localCache.changeAll(allKeys, (stored) => {
    let begin = 0;
    return changes.flatMap(({ keys, edit }) => {
      const edited = edit(stored.slice(begin, (begin += keys.length)));
      return keys.map((_, index) => (index === 0 ? edited : undefined));
    });
  });
}

/**
 * A list on this device that each account has for itself. What a guest adds goes to the first account that
 * uses the list.
 *
 * After an `await`, pass the owner, since somebody else may have signed in.
 */
export class OwnedList<Item extends object> {
  readonly #key: string;
  readonly #readItem: (record: RecordReader) => Item;
  readonly #writeItem: (item: Item) => object;

  /** Items for which `readItem` throws are skipped. `writeItem` is for items that aren't plain data. */
  constructor(
    key: ListName,
    readItem: (record: RecordReader) => Item,
    writeItem: (item: Item) => object = (item) => item,
  ) {
    this.#key = key;
    this.#readItem = readItem;
    this.#writeItem = writeItem;
  }

  read(owner: Owner = session.currentUser?.id): Item[] {
    const [own, ownerless = []] = this.#keysOf(owner).map((key) =>
      listIn(GStorage.localCache.get(key)),
    );
    // Moves the guest's items to the account, but not at once: a view that is rendering must change nothing.
    if (ownerless.length > 0) queueMicrotask(() => bestEffort(this.change((all) => all, owner)));
    return readList([...own!, ...ownerless], this.#readItem);
  }

  /** Unreadable items stay. */
  change(edit: (items: Item[]) => Item[], owner?: Owner): Promise<void> {
    return changeLists([this.planned(edit, owner)]);
  }

  planned(edit: (items: Item[]) => Item[], owner: Owner = session.currentUser?.id): ListChange {
    const editStored = (lists: unknown[]) => {
      const stored = lists.flatMap(listIn);
      const unreadable = stored.filter((item) => readList([item], this.#readItem).length === 0);
      return [...edit(readList(stored, this.#readItem)).map(this.#writeItem), ...unreadable];
    };
    return { keys: this.#keysOf(owner), edit: editStored };
  }

  /** Also drops unreadable items, which `change` would keep. */
  replace(items: readonly Item[], owner: Owner = session.currentUser?.id): Promise<void> {
    return GStorage.localCache.put(this.#keysOf(owner)[0]!, items.map(this.#writeItem));
  }

  #keysOf(owner: Owner): string[] {
    if (!owner) return [this.#key];
    const own = ownedKey(this.#key, owner);
    return owner === session.currentUser?.id ? [own, this.#key] : [own];
  }
}
