import { randomInt } from "node:crypto";
import { RateLimit } from "./RateLimit";
import { Refusal } from "../Refusal";

const MINUTE_MS = 60_000;
const VALID_MS = 5 * MINUTE_MS;
const WRONG_TRIES = 5;
const TOO_OFTEN = "发送过于频繁，请稍后再试";

interface Code {
  digits: string;
  expiresAt: number;
  triesLeft: number;
}

export type SmsListener = (phone: string, digits: string) => void;

/** The codes on their way to people's phones. Kept in memory only: a restart makes them void. */
export class SmsCodes {
  private readonly codes = new Map<string, Code>();
  private readonly perPhone: RateLimit;
  private readonly perAddress: RateLimit;

  constructor(
    private readonly clock: () => number,
    private readonly onSend: SmsListener,
  ) {
    this.perPhone = new RateLimit(5, 10 * MINUTE_MS, TOO_OFTEN, clock);
    this.perAddress = new RateLimit(100, 60 * MINUTE_MS, TOO_OFTEN, clock);
  }

  send(phone: string, address: string): void {
    this.perAddress.take(address);
    this.perPhone.take(phone);
    const digits = String(randomInt(1_000_000)).padStart(6, "0");
    this.codes.set(phone, {
      digits,
      expiresAt: this.clock() + VALID_MS,
      triesLeft: WRONG_TRIES,
    });
    this.onSend(phone, digits);
  }

  /** Accepts the right code once. After too many wrong ones it is void, and a new one may be sent at once. */
  redeem(phone: string, digits: string): void {
    const code = this.valid(phone);
    if (!code) throw new Refusal(400, "验证码已过期，请重新获取", "otp_expired");
    if (code.digits === digits) return void this.codes.delete(phone);
    code.triesLeft--;
    if (code.triesLeft > 0) throw new Refusal(400, "验证码错误");
    throw new Refusal(400, "验证码错误次数过多，请重新获取", "otp_expired");
  }

  /** What the phone's owner would read now. */
  lastSent(phone: string): string | undefined {
    return this.valid(phone)?.digits;
  }

  private valid(phone: string): Code | undefined {
    const code = this.codes.get(phone);
    if (code && code.triesLeft > 0 && code.expiresAt > this.clock()) return code;
    this.codes.delete(phone);
    return undefined;
  }
}
