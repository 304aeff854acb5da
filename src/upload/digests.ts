/**
 * Wraps the browser's Web Crypto in small helpers. `hmac` gives raw bytes, which can serve
 * directly as the key of a further call, while `sha256` gives its digest as hex text.
 */
type Bytes = Uint8Array<ArrayBuffer>;

export const bytesOf = (text: string): Bytes => new TextEncoder().encode(text);

export async function hmac(hash: "SHA-1" | "SHA-256", key: Bytes, text: string): Promise<Bytes> {
  const algorithm = { name: "HMAC", hash };
  const imported = await crypto.subtle.importKey("raw", key, algorithm, false, ["sign"]);
  return new Uint8Array(await crypto.subtle.sign("HMAC", imported, bytesOf(text)));
}

export async function sha256(bytes: BufferSource): Promise<string> {
  return hex(new Uint8Array(await crypto.subtle.digest("SHA-256", bytes)));
}

export function hex(bytes: Bytes): string {
  // Padding keeps two digits for each byte: 10 becomes `0a`, not `a`.
  return Array.from(bytes, (byte) => byte.toString(16).padStart(2, "0")).join("");
}
