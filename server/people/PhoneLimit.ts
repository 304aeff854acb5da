import { createHash } from "node:crypto";
import { isIPv6 } from "node:net";
import type { Collection, Store } from "../store";
import { RateLimit } from "./RateLimit";

/** A hash of a phone number and an IP address from which it has signed in. */
interface KnownAddress {
  readonly id: string;
  readonly at: number;
}

const KNOWN_MS = 90 * 24 * 60 * 60_000;

/**
 * Limits what IP addresses do to a phone number: each by itself, so that a stranger doesn't lock out the
 * owner, and all together. An address from which the number has signed in is spared the common limit.
 */
export class PhoneLimit {
  private readonly each: RateLimit;
  private readonly together: RateLimit;
  private readonly known: Collection<KnownAddress>;

  constructor(
    limits: { each: number; together: number },
    lengthMs: number,
    refusalText: string,
    private readonly clock: () => number,
    store: Store,
  ) {
    this.each = new RateLimit(limits.each, lengthMs, refusalText, clock);
    this.together = new RateLimit(limits.together, lengthMs, refusalText, clock);
    this.known = store.collection("known_addresses");
  }

  take(phone: string, address: string): void {
    this.each.take(`${phone} ${networkOf(address)}`);
    if (!this.knows(phone, address)) this.together.take(phone);
  }

  forget(phone: string): void {
    this.each.forget((key) => key.startsWith(`${phone} `));
    this.together.forget((key) => key === phone);
  }

  knows(phone: string, address: string): boolean {
    return this.known.get(idOf(phone, address)) !== undefined;
  }

  noteSignIn(phone: string, address: string): void {
    const now = this.clock();
    this.known.deleteBelow("at", now - KNOWN_MS);
    this.known.put({ id: idOf(phone, address), at: now });
  }
}

const idOf = (phone: string, address: string) =>
  createHash("sha256")
    .update(`${phone} ${networkOf(address)}`)
    .digest("base64url");

/** The first 64 bits of an IPv6 address. Whoever has one such address mostly has all that begin like it. */
export function networkOf(address: string): string {
  // IPv4 addresses may come in the form "::ffff:10.0.0.1".
  if (!isIPv6(address) || address.includes(".")) return address;
  const [start = [], end = []] = address.split("::").map((part) => part.split(":"));
  const zeros = Array.from({ length: 8 - start.length - end.length }, () => "0");
  return [...start, ...zeros, ...end].slice(0, 4).join(":");
}
