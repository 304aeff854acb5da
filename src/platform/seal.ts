import { database } from "./database";

export interface Sealed {
  readonly iv: Uint8Array<ArrayBuffer>;
  readonly sealed: ArrayBuffer;
}

const IV_BYTES = 12;

export const secureDatabase = database("secure", (created) => {
  created.createObjectStore("keys");
  created.createObjectStore("entries");
});

/** Returns the key of this name, or creates it. The key can be used, but never read, not even by this page. */
export async function deviceKey(name: string): Promise<CryptoKey> {
  const present: CryptoKey | undefined = await secureDatabase.read("keys", (keys) =>
    keys.get(name),
  );
  if (present) return present;

  const fresh = await crypto.subtle.generateKey({ name: "AES-GCM", length: 256 }, false, [
    "encrypt",
    "decrypt",
  ]);
  // Another tab may have stored a key meanwhile. All tabs use the one that was stored first.
  let winner = fresh;
  await secureDatabase.change(["keys"], {
    look: (keys) => keys.get(name),
    unseen: undefined,
    write: async (first: CryptoKey | undefined, keys) => {
      if (first) winner = first;
      else await keys.add(fresh, name);
    },
  });
  return winner;
}

export async function seal(key: CryptoKey, name: string, text: string): Promise<Sealed> {
  const iv = crypto.getRandomValues(new Uint8Array(IV_BYTES));
  const sealed = await crypto.subtle.encrypt(cipher(name, iv), key, new TextEncoder().encode(text));
  return { iv, sealed };
}

/** Returns undefined if the text is damaged, or was encrypted with another key or name. */
export async function unseal(
  key: CryptoKey,
  name: string,
  { iv, sealed }: Sealed,
): Promise<string | undefined> {
  try {
    return new TextDecoder().decode(await crypto.subtle.decrypt(cipher(name, iv), key, sealed));
  } catch {
    return undefined;
  }
}

/** Binds the encrypted text to the name of its entry, so that it can't be read under any other name. */
function cipher(name: string, iv: Uint8Array<ArrayBuffer>): AesGcmParams {
  return { name: "AES-GCM", iv, additionalData: new TextEncoder().encode(name) };
}
