import { randomUUID } from "node:crypto";
import { unescape } from "node:querystring";

/** A host that nobody can guess, so that an address with a host of its own never resolves to this one. */
const BASE = `https://${randomUUID()}.invalid`;

/** The path of a picture or video of this server, in its normal form. `undefined` for any other address. */
export function ownMedia(address: string): string | undefined {
  if (!address.startsWith("/") || !URL.canParse(address, BASE)) return undefined;
  const { origin, pathname, search } = new URL(address, BASE);
  return origin === BASE && pathname.startsWith("/media/") ? pathname + search : undefined;
}

/** The file behind an address of this server, without the query that asks for a size. */
export function ownFile(address: string): string | undefined {
  const path = ownMedia(address)?.split("?")[0];
  return path && unescape(path);
}
