import { database } from "./database";

interface Entry {
  iv: Uint8Array<ArrayBuffer>;
  sealed: ArrayBuffer;
}

interface SecureStore {
  read(key: string): Promise<string | undefined>;
  write(key: string, value: string): Promise<void>;
  delete(key: string): Promise<void>;
}

const IV_BYTES = 12;
const MASTER = "master";

const connect = database("secure", (created) => {
  created.createObjectStore("keys");
  created.createObjectStore("entries");
});

/** The device's own key. It can be used but never read out, not even by this page. */
async function masterKey(): Promise<CryptoKey> {
  const present: CryptoKey | undefined = await (await connect()).get("keys", MASTER);
  if (present) return present;

  const fresh = await crypto.subtle.generateKey({ name: "AES-GCM", length: 256 }, false, [
    "encrypt",
    "decrypt",
  ]);
  // Another tab may have been faster: the first key stored is everyone's.
  const { store, done } = (await connect()).transaction("keys", "readwrite");
  const winner: CryptoKey = (await store.get(MASTER)) ?? fresh;
  await store.put(winner, MASTER);
  await done;
  return winner;
}

/** Bound to the entry's name, so that a sealed value opens under no other. */
function cipher(name: string, iv: Uint8Array<ArrayBuffer>): AesGcmParams {
  return { name: "AES-GCM", iv, additionalData: new TextEncoder().encode(name) };
}

function sealedStore(master: CryptoKey): SecureStore {
  return {
    async read(key) {
      const entry: Entry | undefined = await (await connect()).get("entries", key);
      if (!entry) return undefined;
      try {
        const opened = await crypto.subtle.decrypt(cipher(key, entry.iv), master, entry.sealed);
        return new TextDecoder().decode(opened);
      } catch {
        return undefined;
      }
    },
    async write(key, value) {
      const iv = crypto.getRandomValues(new Uint8Array(IV_BYTES));
      const text = new TextEncoder().encode(value);
      const sealed = await crypto.subtle.encrypt(cipher(key, iv), master, text);
      await (await connect()).put("entries", { iv, sealed } satisfies Entry, key);
    },
    async delete(key) {
      await (await connect()).delete("entries", key);
    },
  };
}

function memoryStore(): SecureStore {
  const values = new Map<string, string>();
  return {
    read: async (key) => values.get(key),
    write: async (key, value) => void values.set(key, value),
    delete: async (key) => void values.delete(key),
  };
}

async function open(): Promise<SecureStore> {
  try {
    return sealedStore(await masterKey());
  } catch (error) {
    console.warn("No secure store here: secrets last as long as the page", error);
    return memoryStore();
  }
}

let opened: Promise<SecureStore> | undefined;
const store = () => (opened ??= open());

/** Tokens, keys and push secrets, encrypted on the device. */
export const secureStore: SecureStore = {
  read: async (key) => (await store()).read(key),
  write: async (key, value) => (await store()).write(key, value),
  delete: async (key) => (await store()).delete(key),
};
