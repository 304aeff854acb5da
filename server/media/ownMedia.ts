import { randomUUID } from "node:crypto";
import { unescape } from "node:querystring";

/** Nobody can guess it, so an address that names a host never comes out with this one. */
const BASE = `https://${randomUUID()}.invalid`;

/** The address of a picture or video of this server without its host, however it is written; nothing for any other. */
export function ownMedia(address: string): string | undefined {
  if (!address.startsWith("/") || !URL.canParse(address, BASE)) return undefined;
  const { origin, pathname, search } = new URL(address, BASE);
  return origin === BASE && pathname.startsWith("/media/") ? pathname + search : undefined;
}

/** The file behind such an address, in whatever size it is asked for. */
export function ownFile(address: string): string | undefined {
  const path = ownMedia(address)?.split("?")[0];
  return path && unescape(path);
}
