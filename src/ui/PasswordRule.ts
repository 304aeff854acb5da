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

const LENGTH_ONLY = { needs: [], text: "passwordRequirementDefault" } as const;

/** What a new password must hold. Level 0 is the rule for accounts; 1 and 2 ask for more. */
export class PasswordRule {
  private readonly rule;

  constructor(level = 0) {
    this.rule = LEVELS[level] ?? LENGTH_ONLY;
  }

  allows(password: string): boolean {
    if (password.length < 8 || password.length > 32) return false;
    return this.rule.needs.every((kind) => kind.test(password));
  }

  get text(): string {
    return S[this.rule.text];
  }
}
