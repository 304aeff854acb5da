import { session } from "../api/Session";
import { bestEffort } from "../kernel/bestEffort";
import { KeyedQueue } from "../kernel/KeyedQueue";
import type { RecordReader } from "../kernel/RecordReader";
import { OwnedList } from "./OwnedList";

type Owner = string | undefined;

interface Source<Item> {
  readonly key: `cached_${string}`;
  readonly fetch: (cached: readonly Item[]) => Promise<readonly Item[]>;
  readonly readItem: (record: RecordReader) => Item;
  readonly writeItem?: (item: Item) => object;
}

/**
 * Caches one of the server's lists on the phone, so that it shows at once, and also offline. Each account has
 * a cache of its own.
 *
 *     await keptScripts.load(); // when a page opens, and whenever the person comes back to it
 *     keptScripts.items.map(…); // in the page's view, which follows every change
 */
export class CachedList<Item extends { readonly id: string }> {
  readonly #source: Source<Item>;
  readonly #list: OwnedList<Item>;
  /**
   * Runs requests and changes one after the other. Otherwise the answer to an earlier request could undo a
   * change made since.
   */
  readonly #queue = new KeyedQueue();

  constructor(source: Source<Item>) {
    this.#source = source;
    this.#list = new OwnedList(source.key, source.readItem, source.writeItem);
  }

  get items(): readonly Item[] {
    return this.#list.read();
  }

  /** Reloads the list from the server. If that fails, this may give the cached list. */
  load(): Promise<readonly Item[]> {
    return this.#inTurn(async (owner) => {
      try {
        return await this.#refresh(owner);
      } catch (failure) {
        const kept = this.#list.read(owner);
        if (kept.length > 0 && session.currentUser?.id === owner) return kept;
        throw failure;
      }
    });
  }

  /** Changes only the cache, not the server's list. So does `remove`. */
  put(item: Item): Promise<void> {
    return this.#change((items) =>
      items.some(({ id }) => id === item.id)
        ? items.map((each) => (each.id === item.id ? item : each))
        : [item, ...items],
    );
  }

  remove(id: string): Promise<void> {
    return this.#change((items) => items.filter((item) => item.id !== id));
  }

  #change(edit: (items: Item[]) => Item[]): Promise<void> {
    return this.#inTurn(async (owner) => bestEffort(this.#list.change(edit, owner)));
  }

  #inTurn<T>(work: (owner: Owner) => Promise<T>): Promise<T> {
    const owner = session.currentUser?.id;
    return this.#queue.run(owner ?? "", () => work(owner));
  }

  async #refresh(owner: Owner): Promise<readonly Item[]> {
    const items = await this.#source.fetch(this.#list.read(owner));
    // The answer may be for another account, if somebody else has signed in since.
    if (session.currentUser?.id !== owner) throw new Error("账号已切换，请重新加载");
    // If the disk is full, the list still shows.
    await this.#list.replace(items, owner).catch(() => {});
    return items;
  }
}
