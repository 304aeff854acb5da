import { RateLimit } from "./RateLimit";

/**
 * Limits what IP addresses do to a phone number: each by itself, so that a stranger doesn't lock out the
 * owner, and all together.
 */
export class PhoneLimit {
  private readonly each: RateLimit;
  private readonly together: RateLimit;

  constructor(
    limits: { each: number; together: number },
    lengthMs: number,
    refusalText: string,
    clock: () => number,
  ) {
    this.each = new RateLimit(limits.each, lengthMs, refusalText, clock);
    this.together = new RateLimit(limits.together, lengthMs, refusalText, clock);
  }

  take(phone: string, address: string): void {
    this.each.take(`${phone} ${address}`);
    this.together.take(phone);
  }

  forget(phone: string): void {
    this.each.forget((key) => key.startsWith(`${phone} `));
    this.together.forget((key) => key === phone);
  }
}
