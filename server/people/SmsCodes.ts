import { randomInt } from "node:crypto";
import { networkOf, PhoneLimit } from "./PhoneLimit";
import { RateLimit } from "./RateLimit";
import { Refusal } from "../Refusal";
import type { Store } from "../store";
import type { Account } from "./Accounts";

const MINUTE_MS = 60_000;
const VALID_MS = 5 * MINUTE_MS;
/** How long further codes can be sent for a sign-up. */
const SIGN_UP_MS = 60 * MINUTE_MS;
const WRONG_TRIES = 5;
/** Wrong tries of one code from all IP addresses together. */
const MOST_WRONG_TRIES = 25;
const SENT = { each: 5, together: 15 };
const TOO_OFTEN = "发送过于频繁，请稍后再试";

export interface SignUp {
  /** A secret made from the phone number and the password, by which sign-ups of the same number are told apart. */
  readonly mark: string;
  readonly newcomer: Account;
  /** A promise, as the SMS code may be typed before the hash is ready. */
  passwordHash?: Promise<string>;
}

interface Code {
  readonly digits: string;
  readonly expiresAt: number;
  readonly signUp?: SignUp | undefined;
  /** The IP addresses of wrong tries. */
  readonly wrongFrom: string[];
}

export type SmsListener = (phone: string, digits: string) => void;

/** SMS codes are kept in memory only, so a restart makes them void. */
export class SmsCodes {
  private readonly codes = new Map<string, readonly Code[]>();
  private readonly perPhone: PhoneLimit;
  private readonly perAddress: RateLimit;

  constructor(
    store: Store,
    private readonly clock: () => number,
    private readonly onSend: SmsListener,
    codesPerHour = 100,
  ) {
    this.perPhone = new PhoneLimit(SENT, 10 * MINUTE_MS, TOO_OFTEN, clock, store);
    this.perAddress = new RateLimit(codesPerHour, 60 * MINUTE_MS, TOO_OFTEN, clock);
  }

  /** Earlier codes stay valid, as a stranger could otherwise void the owner's code by asking for another. */
  send(phone: string, address: string, signUp?: SignUp): void {
    this.perAddress.take(address);
    this.perPhone.take(phone, address);
    const digits = String(randomInt(1_000_000)).padStart(6, "0");
    const expiresAt = this.clock() + VALID_MS;
    const code = { digits, expiresAt, signUp, wrongFrom: [] };
    this.codes.set(phone, [code, ...this.kept(phone)]);
    this.onSend(phone, digits);
  }

  sendForSignUp(phone: string, address: string, mark: string | undefined): void {
    const codes = this.kept(phone);
    const signUp = codes.find(isOfSignUp(codes, mark))?.signUp;
    if (!signUp) throw new Refusal(400, "注册已过期，请重新填写", "otp_expired");
    this.send(phone, address, signUp);
  }

  /** Accepts any valid code sent to this phone, as each shows that the phone is the person's own. */
  redeem(phone: string, digits: string, address: string): void {
    this.take(phone, address, (code) => code.digits === digits);
  }

  /**
   * Accepts only a code of the sign-up with this `mark`, as a stranger may have signed up the same number.
   * Without a `mark`, all sign-ups of the number must have the same one.
   */
  redeemSignUp(phone: string, digits: string, address: string, mark: string | undefined): SignUp {
    const isOwn = isOfSignUp(this.valid(phone), mark);
    return this.take(phone, address, (code) => code.digits === digits && isOwn(code)).signUp!;
  }

  lastSent(phone: string): string | undefined {
    return this.valid(phone)[0]?.digits;
  }

  /** The right code makes all codes of this phone void. A wrong one uses up a try of each for `address`. */
  private take(phone: string, address: string, isRight: (code: Code) => boolean): Code {
    const network = networkOf(address);
    const isKnown = this.perPhone.knows(phone, address);
    const codesLeft = () =>
      this.valid(phone, isKnown).filter(
        ({ wrongFrom }) => wrongFrom.filter((each) => each === network).length < WRONG_TRIES,
      );
    const codes = codesLeft();
    if (codes.length === 0) throw new Refusal(400, "验证码已过期，请重新获取", "otp_expired");
    const right = codes.find(isRight);
    if (right) {
      this.codes.delete(phone);
      this.perPhone.noteSignIn(phone, address);
      return right;
    }
    for (const { wrongFrom } of codes) wrongFrom.push(network);
    if (codesLeft().length > 0) throw new Refusal(400, "验证码错误");
    throw new Refusal(400, "验证码错误次数过多，请重新获取", "otp_expired");
  }

  /** Strangers can't use up the tries of an address that `isKnown`. */
  private valid(phone: string, isKnown = false): readonly Code[] {
    const isValid = ({ wrongFrom, expiresAt }: Code) =>
      (isKnown || wrongFrom.length < MOST_WRONG_TRIES) && expiresAt > this.clock();
    return this.kept(phone).filter(isValid);
  }

  private kept(phone: string): readonly Code[] {
    const oldest = this.clock() + VALID_MS - SIGN_UP_MS;
    const codes = (this.codes.get(phone) ?? []).filter(({ expiresAt }) => expiresAt > oldest);
    if (codes.length > 0) this.codes.set(phone, codes);
    else this.codes.delete(phone);
    return codes;
  }
}

function isOfSignUp(codes: readonly Code[], mark: string | undefined) {
  const marks = new Set(codes.flatMap(({ signUp }) => signUp?.mark ?? []));
  return ({ signUp }: Code) =>
    signUp !== undefined && (mark ? signUp.mark === mark : marks.size === 1);
}
