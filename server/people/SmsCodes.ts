import { randomInt } from "node:crypto";
import { RateLimit } from "./RateLimit";
import { Refusal } from "../Refusal";
import type { Account } from "./Accounts";

const MINUTE_MS = 60_000;
const VALID_MS = 5 * MINUTE_MS;
const WRONG_TRIES = 5;
const TOO_OFTEN = "发送过于频繁，请稍后再试";

interface Code {
  readonly digits: string;
  readonly expiresAt: number;
  /** Whom the phone's owner lets in with it: it may have been asked for in anybody's name. */
  readonly newcomer?: Account | undefined;
  triesLeft: number;
}

export type SmsListener = (phone: string, digits: string) => void;

/** The codes on their way to people's phones. Kept in memory only: a restart makes them void. */
export class SmsCodes {
  private readonly codes = new Map<string, readonly Code[]>();
  private readonly perPhone: RateLimit;
  private readonly perAddress: RateLimit;

  constructor(
    private readonly clock: () => number,
    private readonly onSend: SmsListener,
  ) {
    this.perPhone = new RateLimit(5, 10 * MINUTE_MS, TOO_OFTEN, clock);
    this.perAddress = new RateLimit(100, 60 * MINUTE_MS, TOO_OFTEN, clock);
  }

  /** Earlier codes stay valid, so that a stranger who asks for one doesn't spoil the owner's. */
  send(phone: string, address: string, newcomer?: Account): void {
    this.perAddress.take(address);
    this.perPhone.take(phone);
    const digits = String(randomInt(1_000_000)).padStart(6, "0");
    const expiresAt = this.clock() + VALID_MS;
    const code = { digits, expiresAt, newcomer, triesLeft: WRONG_TRIES };
    this.codes.set(phone, [code, ...this.valid(phone)]);
    this.onSend(phone, digits);
  }

  /**
   * Accepts a right code once, and gives the newcomer that it lets in. After too many wrong ones all are
   * void, and a new one may be sent at once.
   */
  redeem(phone: string, digits: string): Account | undefined {
    const codes = this.valid(phone);
    if (codes.length === 0) throw new Refusal(400, "验证码已过期，请重新获取", "otp_expired");
    const right = codes.find((code) => code.digits === digits);
    if (right) {
      this.codes.delete(phone);
      return right.newcomer;
    }
    for (const code of codes) code.triesLeft--;
    if (this.valid(phone).length > 0) throw new Refusal(400, "验证码错误");
    throw new Refusal(400, "验证码错误次数过多，请重新获取", "otp_expired");
  }

  /** What the phone's owner would read now. */
  lastSent(phone: string): string | undefined {
    return this.valid(phone)[0]?.digits;
  }

  /** The newest first. */
  private valid(phone: string): readonly Code[] {
    const codes = (this.codes.get(phone) ?? []).filter(
      ({ triesLeft, expiresAt }) => triesLeft > 0 && expiresAt > this.clock(),
    );
    if (codes.length > 0) this.codes.set(phone, codes);
    else this.codes.delete(phone);
    return codes;
  }
}
