/*
 * Edits one text of the person's own profile, with rules that say which field it is and how to
 * check, confirm and report it. Typed text lies over the stored one until it is saved, so a
 * profile that arrives late fills the field only if nobody has typed. Saving closes the page on
 * success or if nothing changed; a refusal or failure leaves it open with the text intact.
 */
import { makeAutoObservable } from "mobx";
import { messageOf, outcomeIn } from "../../../api/ApiError";
import { session } from "../../../api/Session";
import { Scope } from "../../../kernel/Scope";
import { changeOwnProfile } from "../../../services/changeOwnProfile";
import { LONGEST_NAME, ownProfile } from "../../../services/ownProfile";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { decide } from "../../../ui/decide";
import { countCharacters } from "../../../ui/format/countCharacters";
import type { Question } from "../../../ui/QuestionDialog";
import { showLoading } from "../../../ui/showLoading";

interface Rules {
  readonly field: "name" | "bio";
  /**
   * Returns the message to show, or undefined if the text may be saved. Rules without this
   * function accept every text, even an empty one.
   */
  problemWith?(text: string): string | undefined;
  /** The question to ask before saving a text that can't soon be changed again. */
  questionBefore?(text: string): Question;
  readonly unchanged: string;
  readonly saved: string;
  failureText(failure: unknown): string;
}

const INVALID_CHARACTERS = /[@<>/]/;

export const NAME: Rules = {
  field: "name",
  problemWith(name) {
    if (!name) return "请输入昵称";
    // A name of 1 character is refused and one of 2 passes, but "a@b" is refused despite its
    // length of 3.
    const length = countCharacters(name);
    const isValid = length >= 2 && length <= LONGEST_NAME && !INVALID_CHARACTERS.test(name);
    return isValid ? undefined : "请设置2-32字符，不包括@<>/等无效字符";
  },
  questionBefore: (name) => ({ title: "修改昵称？", text: `将改为“${name}”，7天内不能再改` }),
  unchanged: "昵称未更改",
  saved: "昵称已更新",
  failureText: (failure) => messageOf(failure, "保存失败，请重试"),
};

export const BIO: Rules = {
  field: "bio",
  unchanged: "签名未更改",
  saved: "签名已更新",
  failureText: (failure) => `更新失败: ${messageOf(failure)}`,
};

export class OwnTextController {
  readonly scope = new Scope();
  /** Undefined until the person types, since the profile may still be loading. */
  private typed: string | undefined = undefined;
  readonly #rules: Rules;
  readonly #close: () => void;

  constructor(rules: Rules, close: () => void) {
    this.#rules = rules;
    this.#close = close;
    makeAutoObservable(this);
  }

  onOpen(): void {
    // Closes the page when the session's owner changes, so that text typed for one account isn't
    // saved to another.
    this.scope.add(session.onOwnerChange(this.#close));
    void ownProfile.refresh();
  }

  get text(): string {
    // With `??` an emptied field stays empty; `||` would bring the stored text back as soon as the
    // last character is deleted.
    return this.typed ?? this.present;
  }

  type(text: string): void {
    this.typed = text;
  }

  async save(): Promise<void> {
    if (!session.requireLogin()) return;
    // The functions are taken out of the rules and called without them, so they must not use
    // `this`.
    const { field, problemWith, questionBefore, unchanged, saved, failureText } = this.#rules;
    const text = this.text.trim();
    const problem = problemWith?.(text);
    if (problem) return CustomSnackBar.showCenterToast(problem);
    // Compares the trimmed text, so "Li " counts as unchanged if "Li" is stored, and no question
    // or request follows.
    if (text === this.present) return this.finish(unchanged);
    if (questionBefore && !(await decide(questionBefore(text)))) return;

    const uncover = showLoading("保存中");
    try {
      await changeOwnProfile({ [field]: text });
      uncover();
      this.finish(saved);
    } catch (failure) {
      uncover();
      CustomSnackBar.showCenterToast(outcomeIn(failure) ?? failureText(failure));
    }
  }

  private get present(): string {
    return ownProfile.current?.[this.#rules.field] ?? "";
  }

  private finish(text: string): void {
    CustomSnackBar.showCenterToast(text);
    this.#close();
  }
}
