/*
 * Takes a newcomer from the form through the SMS code to a signed-in session. handleRegister is
 * the submit action of every step: in the code step it verifies the code and enters the app, and
 * before that it checks the answers and signs up, which also sends the code. The proof keeps the
 * code and the sending and submitting states, while one HostedRegistration serves signing up,
 * resending and verifying. Call onOpen after construction, so that the scope also takes care of
 * abandoning the registration.
 */
import { makeAutoObservable } from "mobx";
import { HostedRegistration } from "../../../api/HostedRegistration";
import { session } from "../../../api/Session";
import { S } from "../../../i18n/S";
import { bestEffort } from "../../../kernel/bestEffort";
import { Scope } from "../../../kernel/Scope";
import { AT_TOP, CustomSnackBar } from "../../../ui/CustomSnackBar";
import { PasswordRule } from "../../../ui/PasswordRule";
import { codeProblem, isPhoneTaken, phoneDigits, phoneProblem } from "../loginRules";
import { recoverRegistration } from "../recoverRegistration";
import { PhoneProof } from "../PhoneProof";
import { sendFailure, signUpFailure } from "./registrationFailure";

/**
 * The order matters: goToPreviousStep walks back through it.
 */
const STEPS = ["basicInfo", "verificationMethod", "verification"] as const;
export type RegisterStep = (typeof STEPS)[number];

interface Answers {
  username: string;
  password: string;
  confirmPassword: string;
  phone: string;
}

interface Ways {
  enterApp(): void;
  returnToLogin(): void;
}

const toast = (text: string) => CustomSnackBar.showCenterToast(text, AT_TOP);
const passwordRule = new PasswordRule();

export class RegisterController {
  readonly scope = new Scope();
  /**
   * Fields are initialized from top to bottom, so scope has to stand above this line.
   */
  readonly proof = new PhoneProof(this.scope);

  step: RegisterStep = "basicInfo";
  answers: Answers = { username: "", password: "", confirmPassword: "", phone: "" };
  errors: Partial<Answers & { captcha: string }> = {};
  agreeToProtocol = false;

  readonly #registration = new HostedRegistration();
  readonly #ways: Ways;

  constructor(ways: Ways) {
    this.#ways = ways;
    // Binding lets methods be passed on bare, as tellFailure is here and setPhone is in the phone
    // field.
    makeAutoObservable(this, {}, { autoBind: true });
  }

  onOpen(): void {
    this.scope.add(() => bestEffort(this.#registration.abandon()));
  }

  setAnswer(name: keyof Answers, text: string): void {
    this.answers[name] = text;
    delete this.errors[name];
  }

  /**
   * A code belongs to the number it was sent to, so a changed number drops the proof. Setting the
   * phone through setAnswer would skip this and the cleaning.
   */
  setPhone(text: string): void {
    this.setAnswer("phone", phoneDigits(text));
    this.proof.drop();
  }

  setCaptcha(text: string): void {
    this.proof.setCode(text);
    delete this.errors.captcha;
  }

  get isRegistering(): boolean {
    return this.step === "verification" ? this.proof.isSubmitting : this.proof.isSending;
  }

  toggleAgreeToProtocol(): void {
    this.agreeToProtocol = !this.agreeToProtocol;
  }

  goTo(step: RegisterStep): void {
    this.step = step;
  }

  /**
   * In the first step the index becomes -1, the lookup gives undefined and the step stays as it
   * is.
   */
  goToPreviousStep(): void {
    this.step = STEPS[STEPS.indexOf(this.step) - 1] ?? this.step;
  }

  async handleRegister(): Promise<void> {
    if (this.step === "verification") return this.verify();

    // Set before the agreement is checked, so that the field errors and the toast can appear
    // together. The second step shows no field but the phone, so it checks nothing else.
    this.errors = this.step === "basicInfo" ? this.basicInfoErrors() : this.phoneError();
    if (!this.agreeToProtocol) return toast(S.agreeAgreement);
    if (Object.keys(this.errors).length === 0) await this.signUp();
  }

  async sendCaptcha(): Promise<void> {
    const isSent = await this.proof.send(
      () => this.#registration.sendCode(),
      (failure) =>
        isPhoneTaken(failure) ? this.tellFailure(failure) : toast(sendFailure(failure)),
    );
    if (isSent) this.tellCodeSent();
  }

  /**
   * Jumps over verificationMethod, which people therefore meet on the way back from the code step.
   */
  private async signUp(): Promise<void> {
    const { phone, password, username } = this.answers;
    // Signing up makes the login service send a code.
    const isSent = await this.proof.send(
      () => this.#registration.signUp({ phone: `+86${phone}`, password, name: username }),
      this.tellFailure,
    );
    if (!isSent) return;
    this.tellCodeSent();
    this.goTo("verification");
  }

  private async verify(): Promise<void> {
    const { code } = this.proof;
    if (codeProblem(code)) {
      this.errors = { captcha: S.input6DigitCaptcha };
      return;
    }
    await this.proof.submit(async () => {
      await this.signIn(code);
      this.#ways.enterApp();
      CustomSnackBar.showNotice("注册成功", "恭喜！您已通过手机号注册成功");
    }, this.tellFailure);
  }

  /**
   * A failed check may still have created the account, so the password is tried before giving up.
   * If that fails too, the error goes on to the caller.
   */
  private async signIn(code: string): Promise<void> {
    const { signal } = this.scope;
    try {
      await session.signInHosted(await this.#registration.verify(code), signal);
    } catch (failure) {
      // The person has left, so no second login may start.
      if (signal.aborted) throw failure;
      const { phone, password } = this.answers;
      await session.signIn(await recoverRegistration(failure, phone, password), signal);
    }
  }

  private tellFailure(failure: unknown): void {
    toast(signUpFailure(failure));
    if (isPhoneTaken(failure)) this.#ways.returnToLogin();
  }

  private tellCodeSent(): void {
    const { phone } = this.answers;
    // 13800138000 becomes 138****8000.
    const masked = `${phone.slice(0, 3)}****${phone.slice(-4)}`;
    toast(`验证码已发送至您的手机 (+86${masked})，请注意查收`);
  }

  /**
   * A key exists only where there is a problem, because handleRegister counts the keys. Spreading
   * false or undefined adds none.
   */
  private basicInfoErrors(): Partial<Answers> {
    const { username, password, confirmPassword } = this.answers;
    const passwordProblem = passwordRule.problemWith(password);
    return {
      ...(!username && { username: S.inputUsername }),
      ...(passwordProblem && { password: passwordProblem }),
      ...(password !== confirmPassword && { confirmPassword: S.passwordMismatch }),
      ...this.phoneError(),
    };
  }

  private phoneError(): Partial<Answers> {
    return phoneProblem(this.answers.phone) ? { phone: S.validPhone } : {};
  }
}
