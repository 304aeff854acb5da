/*
 * Describes a storage request before it is signed, and writes its headers, path and query in one
 * fixed form, since a signature holds only for exactly the same text. Names are sorted and
 * encoding is strict. `StorageConnection` builds its addresses with the same encoders.
 */
import type { StorageCredentials } from "./StorageCredentials";

export interface UnsignedRequest {
  readonly method: string;
  readonly bucket: string;
  readonly key: string;
  readonly query: Readonly<Record<string, string>>;
  /** The names are in lower case. */
  readonly headers: Readonly<Record<string, string>>;
}

/** Returns the request's headers together with those of the signature. */
export type Sign = (
  request: UnsignedRequest,
  credentials: StorageCredentials,
  at: Date,
) => Promise<Record<string, string>>;

export function headerLines(headers: UnsignedRequest["headers"]): string[] {
  return Object.keys(headers)
    .toSorted()
    .map((name) => `${name}:${headers[name]!.trim()}`);
}

export function encodePath(key: string): string {
  // Encodes piece by piece to keep the slashes: `a b/c.jpg` becomes `a%20b/c.jpg`.
  return key.split("/").map(encode).join("/");
}

/**
 * A parameter with an empty value is written as its name alone, without an equals sign.
 */
export function encodeQuery(query: UnsignedRequest["query"]): string {
  return Object.keys(query)
    .toSorted()
    .map((name) => encode(name) + (query[name] && `=${encode(query[name])}`))
    .join("&");
}

function encode(text: string): string {
  // `encodeURIComponent` leaves these five signs alone. Here `(` becomes `%28`.
  return encodeURIComponent(text).replace(/[!'()*]/g, percentCode);
}

const percentCode = (sign: string) => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`;
