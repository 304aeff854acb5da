import { session } from "../api/Session";
import { bestEffort } from "../kernel/bestEffort";
import { readList, type RecordReader } from "../kernel/RecordReader";
import { GStorage } from "../storage/GStorage";
import { ownedKey } from "../storage/owned";
import type { ListName } from "./lasting";

type Owner = string | undefined;

/** Anything but a list was damaged: it stays as an item that nobody can read. */
const listIn = (stored: unknown): unknown[] => (stored === undefined ? [] : [stored].flat());

/** A change to one list, to be made in one step with those to others. */
export interface ListChange {
  readonly keys: readonly string[];
  /** Takes what lies under the keys, and gives what is to lie under the first. */
  readonly edit: (stored: unknown[]) => unknown[];
}

/** Makes all the changes or none: what moves from one list into another is always in just one. */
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
 * A list that each account has for itself on this device. What a guest puts in belongs to nobody
 * yet: the first account that reads it keeps it.
 *
 * Views that read the list follow its changes, and those of the account. Work that waits between
 * its reading and its writing passes the owner it began with, lest another account get the result.
 */
export class OwnedList<Item extends object> {
  readonly #key: string;
  readonly #readItem: (record: RecordReader) => Item;
  readonly #writeItem: (item: Item) => object;

  /** `readItem` throws on what is no item; `writeItem` is for items that aren't plain data. */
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
    // Later, since a view may be reading.
    if (ownerless.length > 0) queueMicrotask(() => bestEffort(this.change((all) => all, owner)));
    return readList([...own!, ...ownerless], this.#readItem);
  }

  /** Reads, edits and writes in one step, so that no change is lost. Unreadable items stay. */
  change(edit: (items: Item[]) => Item[], owner?: Owner): Promise<void> {
    return changeLists([this.planned(edit, owner)]);
  }

  /** The same change, for `changeLists`. */
  planned(edit: (items: Item[]) => Item[], owner: Owner = session.currentUser?.id): ListChange {
    const editStored = (lists: unknown[]) => {
      const stored = lists.flatMap(listIn);
      const unreadable = stored.filter((item) => readList([item], this.#readItem).length === 0);
      return [...edit(readList(stored, this.#readItem)).map(this.#writeItem), ...unreadable];
    };
    return { keys: this.#keysOf(owner), edit: editStored };
  }

  /** Begins the list anew. */
  replace(items: readonly Item[], owner: Owner = session.currentUser?.id): Promise<void> {
    return GStorage.localCache.put(this.#keysOf(owner)[0]!, items.map(this.#writeItem));
  }

  /** Where the owner's items are and, for whoever is signed in, those that belong to nobody yet. */
  #keysOf(owner: Owner): string[] {
    if (!owner) return [this.#key];
    const own = ownedKey(this.#key, owner);
    return owner === session.currentUser?.id ? [own, this.#key] : [own];
  }
}
