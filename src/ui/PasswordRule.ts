import { S } from "../i18n/S";

const LOWER = /[a-z]/;
const UPPER = /[A-Z]/;
const LETTER = /[a-zA-Z]/;
const DIGIT = /[0-9]/;
const SPECIAL = /[!@#$%^&*(),.?":{}|<>]/;

const LEVELS = [
  { needs: [LETTER, DIGIT], text: "passwordRequirementBasic" },
  { needs: [LOWER, UPPER, DIGIT], text: "passwordRequirementMedium" },
  { needs: [LOWER, UPPER, DIGIT, SPECIAL], text: "passwordRequirementStrong" },
] as const;

const [SHORTEST, LONGEST] = [8, 32];

const LENGTH_ONLY = { needs: [], text: "passwordRequirementDefault" } as const;

/** Accounts use level 0. Levels 1 and 2 are stricter. */
export class PasswordRule {
  private readonly rule;

  constructor(level = 0) {
    this.rule = LEVELS[level] ?? LENGTH_ONLY;
  }

  allows(password: string): boolean {
    if (password.length < SHORTEST || password.length > LONGEST) return false;
    return this.rule.needs.every((kind) => kind.test(password));
  }

  /**
   * Gives a message of its own for a password that is too long, since the usual ones don't mention the
   * maximum length.
   */
  problemWith(password: string, text: string = S[this.rule.text]): string | undefined {
    if (this.allows(password)) return undefined;
    return password.length > LONGEST ? `密码最多${LONGEST}位` : text;
  }
}
