/*
 * Stores texts encrypted in IndexedDB, or in memory if the database or its key can't be had. The
 * first call of any method opens the store, and all later calls share the result. Values pass
 * through `seal` on the way in and `unseal` on the way out, with the entry's key as the name that
 * they are bound to.
 */
import { deviceKey, seal, secureDatabase, type Sealed, unseal } from "./seal";

interface SecureStore {
  read(key: string): Promise<string | undefined>;
  write(key: string, value: string): Promise<void>;
  delete(key: string): Promise<void>;
  keys(beginning: string): Promise<string[]>;
}

const MASTER = "master";
const ENTRIES = "entries";

function sealedStore(master: CryptoKey): SecureStore {
  return {
    async read(key) {
      const entry: Sealed | undefined = await secureDatabase.read(ENTRIES, (all) => all.get(key));
      return entry && unseal(master, key, entry);
    },
    async write(key, value) {
      // Encrypting comes before the transaction, because IndexedDB closes a transaction that waits
      // for other work.
      const entry = await seal(master, key, value);
      await secureDatabase.write([ENTRIES], (all) => all.put(entry, key));
    },
    async delete(key) {
      await secureDatabase.write([ENTRIES], (all) => all.delete(key));
    },
    keys(beginning) {
      // Covers the keys that start with `beginning`: "chat_" finds "chat_1" but not "chats".
      const range = IDBKeyRange.bound(beginning, `${beginning}\uffff`);
      return secureDatabase.read(ENTRIES, (all) => all.getAllKeys(range)) as Promise<string[]>;
    },
  };
}

function memoryStore(): SecureStore {
  const values = new Map<string, string>();
  return {
    read: async (key) => values.get(key),
    write: async (key, value) => void values.set(key, value),
    delete: async (key) => void values.delete(key),
    keys: async (beginning) => [...values.keys()].filter((key) => key.startsWith(beginning)),
  };
}

async function open(): Promise<SecureStore> {
  try {
    return sealedStore(await deviceKey(MASTER));
  } catch (error) {
    console.warn("No secure store here: secrets last as long as the page", error);
    return memoryStore();
  }
}

let opened: Promise<SecureStore> | undefined;
/**
 * Keeps the promise, not the store, so that calls made during opening wait for the same one. Two
 * memory stores would not see each other's values.
 */
const store = () => (opened ??= open());

export const secureStore: SecureStore = {
  read: async (key) => (await store()).read(key),
  write: async (key, value) => (await store()).write(key, value),
  delete: async (key) => (await store()).delete(key),
  keys: async (beginning) => (await store()).keys(beginning),
};
