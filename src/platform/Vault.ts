import { bestEffort } from "../kernel/bestEffort";
import { KeyedQueue } from "../kernel/KeyedQueue";
import { rangeOf } from "./destroyVault";
import { deviceKey, seal, secureDatabase, type Sealed, unseal } from "./seal";

/** Where a record lies: "messages", whose, which. Each part may hold many of the next. */
export type VaultPath = readonly (string | number)[];

interface Change {
  /** Each in an entry of its own, so that writes side by side lose nothing. */
  put?: readonly (readonly [VaultPath, unknown])[];
  /** With all that lies below. */
  delete?: readonly VaultPath[];
  /** Deletes those numbered lower than the last part of the path. */
  deleteBefore?: VaultPath;
}

/**
 * Many records of one owner, encrypted with a key of their own. Once the vault is destroyed, whatever
 * still holds it open writes nothing more.
 */
export class Vault {
  readonly #name: string;
  readonly #key: Promise<CryptoKey>;
  readonly #changes = new KeyedQueue();

  constructor(name: string) {
    this.#name = name;
    this.#key = deviceKey(name);
    // A failure isn't handled here: `read` and `change` wait for the key, and fail with it.
    bestEffort(this.#key);
  }

  /** All below a path, in the order of their paths. */
  async read(path: VaultPath): Promise<unknown[]> {
    const key = await this.#key;
    const range = rangeOf([this.#name, ...path]);
    const [places, entries] = await secureDatabase.read("entries", (store) =>
      Promise.all([store.getAllKeys(range), store.getAll(range)]),
    );
    const texts = await Promise.all(
      entries.map((entry: Sealed, index) => unseal(key, JSON.stringify(places[index]), entry)),
    );
    return texts.filter((text) => text !== undefined).map((text) => JSON.parse(text));
  }

  /** Happens whole or not at all, and after the changes asked for before. */
  async change({ put = [], delete: gone = [], deleteBefore }: Change): Promise<void> {
    const sealing = Promise.all(
      put.map(async ([path, value]) => {
        const place = [this.#name, ...path];
        const text = JSON.stringify(value);
        return { place, entry: await seal(await this.#key, JSON.stringify(place), text) };
      }),
    );
    await this.#changes.run("", async () => {
      const entries = await sealing;
      const ranges = gone.map((path) => rangeOf([this.#name, ...path]));
      if (deleteBefore) ranges.push(rangeBefore([this.#name, ...deleteBefore]));
      await secureDatabase.change(["keys", "entries"], {
        look: async (keys) => (await keys.getKey(this.#name)) !== undefined,
        unseen: true,
        write: async (isThere, _, store) => {
          if (!isThere) return;
          await Promise.all([
            ...ranges.map((range) => store.delete(range)),
            ...entries.map(({ place, entry }) => store.put(entry, place)),
          ]);
        },
      });
    });
  }
}

const rangeBefore = (path: VaultPath) => IDBKeyRange.bound(path.slice(0, -1), path, true, true);
