import { createAtom } from "mobx";
import { session } from "../api/Session";
import { readList, type RecordReader } from "../kernel/RecordReader";
import { GStorage } from "../storage/GStorage";
import { ownedKey } from "../storage/owned";

type Owner = string | undefined;

/**
 * A list that each account has for itself on this device. What a guest puts in belongs to nobody
 * yet: the first account that reads it keeps it.
 *
 * Views that read the list follow its changes, and those of the account. Work that waits between
 * its reading and its writing passes the owner it began with, lest another account get the result.
 */
export class OwnedList<Item extends object> {
  private readonly key: string;
  private readonly readItem: (record: RecordReader) => Item;
  private readonly writeItem: (item: Item) => object;
  private readonly changes = createAtom("OwnedList");

  /** `readItem` throws on what is no item; `writeItem` is for items that aren't plain data. */
  constructor(
    key: string,
    readItem: (record: RecordReader) => Item,
    writeItem: (item: Item) => object = (item) => item,
  ) {
    this.key = key;
    this.readItem = readItem;
    this.writeItem = writeItem;
  }

  read(owner: Owner = session.currentUser?.id): Item[] {
    this.changes.reportObserved();
    return readList(this.stored(owner), this.readItem);
  }

  /** Reads, edits and writes in one step, so that no change is lost. Unreadable items stay. */
  change(edit: (items: Item[]) => Item[], owner: Owner = session.currentUser?.id): Promise<void> {
    const stored = this.stored(owner);
    const unreadable = stored.filter((item) => readList([item], this.readItem).length === 0);
    const items = edit(readList(stored, this.readItem));
    return this.put([...items.map(this.writeItem), ...unreadable], owner);
  }

  /** Begins the list anew. */
  replace(items: readonly Item[], owner: Owner = session.currentUser?.id): Promise<void> {
    return this.put(items.map(this.writeItem), owner);
  }

  private put(stored: unknown[], owner: Owner): Promise<void> {
    const written = GStorage.localCache.put(this.keyOf(owner), stored);
    this.changes.reportChanged();
    return written;
  }

  private stored(owner: Owner): unknown[] {
    const own = this.storedUnder(this.keyOf(owner));
    if (!owner || owner !== session.currentUser?.id) return own;
    const ownerless = this.storedUnder(this.key);
    if (ownerless.length === 0) return own;

    const all = [...own, ...ownerless];
    void GStorage.localCache.put(this.keyOf(owner), all);
    void GStorage.localCache.delete(this.key);
    return all;
  }

  /** Anything but a list is damaged: it is set aside, where a later version may mend it. */
  private storedUnder(key: string): unknown[] {
    const stored = GStorage.localCache.get<unknown>(key, []);
    if (Array.isArray(stored)) return stored;
    void GStorage.localCache.put(`${key}_damaged`, stored);
    void GStorage.localCache.delete(key);
    return [];
  }

  private keyOf(owner: Owner): string {
    return owner ? ownedKey(this.key, owner) : this.key;
  }
}
