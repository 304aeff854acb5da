import { randomInt } from "node:crypto";
import { RateLimit } from "./RateLimit";
import { Refusal } from "../Refusal";
import type { Account } from "./Accounts";

const MINUTE_MS = 60_000;
const VALID_MS = 5 * MINUTE_MS;
const WRONG_TRIES = 5;
const TOO_OFTEN = "发送过于频繁，请稍后再试";

/** An account that somebody has asked for, with anybody's number. */
export interface SignUp {
  /** The same for the same password, and known only to whoever asked with it. */
  readonly mark: string;
  readonly newcomer: Account;
  /** The code may be typed before it is ready. */
  passwordHash?: Promise<string>;
}

interface Code {
  readonly digits: string;
  readonly expiresAt: number;
  readonly signUp?: SignUp | undefined;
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
    codesPerHour = 100,
  ) {
    this.perPhone = new RateLimit(5, 10 * MINUTE_MS, TOO_OFTEN, clock);
    this.perAddress = new RateLimit(codesPerHour, 60 * MINUTE_MS, TOO_OFTEN, clock);
  }

  /** Earlier codes stay valid, so that a stranger who asks for one doesn't spoil the owner's. */
  send(phone: string, address: string, signUp?: SignUp): void {
    this.perAddress.take(address);
    this.perPhone.take(phone);
    const digits = String(randomInt(1_000_000)).padStart(6, "0");
    const expiresAt = this.clock() + VALID_MS;
    const code = { digits, expiresAt, signUp, triesLeft: WRONG_TRIES };
    this.codes.set(phone, [code, ...this.valid(phone)]);
    this.onSend(phone, digits);
  }

  /** Any code that the phone has got shows that it is the person's. */
  redeem(phone: string, digits: string): void {
    this.take(phone, (code) => code.digits === digits);
  }

  /**
   * Takes only the code of a sign-up with this `mark`. A stranger may have signed up the same number with
   * another password, and the phone's owner can't tell the codes apart. A client that keeps no mark gets
   * through as long as nobody else has signed up the number.
   */
  redeemSignUp(phone: string, digits: string, mark: string | undefined): SignUp {
    const marks = new Set(this.valid(phone).flatMap(({ signUp }) => signUp?.mark ?? []));
    const isOwn = ({ signUp }: Code) =>
      signUp !== undefined && (mark ? signUp.mark === mark : marks.size === 1);
    return this.take(phone, (code) => code.digits === digits && isOwn(code)).signUp!;
  }

  /** What the phone's owner would read now. */
  lastSent(phone: string): string | undefined {
    return this.valid(phone)[0]?.digits;
  }

  /** Accepts a right code once. After too many wrong ones all are void, and a new one may be sent at once. */
  private take(phone: string, isRight: (code: Code) => boolean): Code {
    const codes = this.valid(phone);
    if (codes.length === 0) throw new Refusal(400, "验证码已过期，请重新获取", "otp_expired");
    const right = codes.find(isRight);
    if (right) {
      this.codes.delete(phone);
      return right;
    }
    for (const code of codes) code.triesLeft--;
    if (this.valid(phone).length > 0) throw new Refusal(400, "验证码错误");
    throw new Refusal(400, "验证码错误次数过多，请重新获取", "otp_expired");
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
