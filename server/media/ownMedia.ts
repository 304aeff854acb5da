import { randomUUID } from "node:crypto";
import { unescape } from "node:querystring";

/** Stands for this server's host. As nobody can guess it, no address can name it. */
const BASE = `https://${randomUUID()}.invalid`;

/** The path and query of an address under `/media/`. */
export function ownMedia(address: string): string | undefined {
  if (!address.startsWith("/") || !URL.canParse(address, BASE)) return undefined;
  const { origin, pathname, search } = new URL(address, BASE);
  return origin === BASE && pathname.startsWith("/media/") ? pathname + search : undefined;
}

/** The decoded path of an address under `/media/`, without the query. */
export function ownFile(address: string): string | undefined {
  const path = ownMedia(address)?.split("?")[0];
  return path && unescape(path);
}
