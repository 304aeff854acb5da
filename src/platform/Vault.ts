import { bestEffort } from "../kernel/bestEffort";
import { KeyedQueue } from "../kernel/KeyedQueue";
import { rangeOf } from "./destroyVault";
import { deviceKey, seal, secureDatabase, type Sealed, unseal } from "./seal";

/** For example, ["messages", personId, number]. */
type VaultPath = readonly (string | number)[];

interface Change {
  put?: readonly (readonly [VaultPath, unknown])[];
  /** Paths to delete, with all that lies below them. */
  delete?: readonly VaultPath[];
  /** With ["messages", personId, 5], deletes each ["messages", personId, number] whose number is below 5. */
  deleteBefore?: VaultPath;
}

/** Stores many records of one owner. Their values are encrypted, but not their paths. */
export class Vault {
  readonly #name: string;
  readonly #key: Promise<CryptoKey>;
  readonly #changes = new KeyedQueue();

  constructor(name: string) {
    this.#name = name;
    this.#key = deviceKey(name);
    // If getting the key fails, `read` rejects.
    bestEffort(this.#key);
  }

  /**
   * Reads the records at and below a path, in the order of their paths. Leaves out those that can't be
   * decrypted.
   */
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

  /** Makes all changes or none. Waits for earlier calls to finish. */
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
