import { bestEffort } from "../kernel/bestEffort";
import { KeyedQueue } from "../kernel/KeyedQueue";
import { rangeOf } from "./destroyVault";
import { deviceKey, seal, secureDatabase, type Sealed, unseal } from "./seal";

/** The path of a record, such as ["messages", personId, number]. Each part may hold many of the next. */
export type VaultPath = readonly (string | number)[];

interface Change {
  /** Records to write. Each has an entry of its own, so that tabs don't overwrite each other's changes. */
  put?: readonly (readonly [VaultPath, unknown])[];
  /** Paths to delete, with all that lies below them. */
  delete?: readonly VaultPath[];
  /** Deletes the records that have a lower number than the last part of this path. */
  deleteBefore?: VaultPath;
}

/**
 * Stores many records of one owner, encrypted with a key of their own. Once the vault is destroyed, tabs that
 * still have it open can't write to it any more.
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

  /** Reads all records below a path, in the order of their paths. */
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

  /** Makes all changes or none, after the changes requested before. */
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
