import { makeAutoObservable, runInAction } from "mobx";
import { HostedRegistration } from "../../../api/HostedRegistration";
import { session } from "../../../api/Session";
import { S } from "../../../i18n/S";
import { bestEffort } from "../../../kernel/bestEffort";
import { Scope } from "../../../kernel/Scope";
import { AT_TOP, CustomSnackBar } from "../../../ui/CustomSnackBar";
import { PasswordUtils } from "../../../ui/passwordRule";
import { Countdown } from "../Countdown";
import { CODE_DIGITS, codeDigits, isCodeVoid, phoneDigits, phoneProblem } from "../loginRules";
import { sendFailure, signUpFailure } from "./registrationFailure";

export const STEPS = ["basicInfo", "verificationMethod", "verification"] as const;
export type RegisterStep = (typeof STEPS)[number];

interface Answers {
  username: string;
  password: string;
  confirmPassword: string;
  phone: string;
  captcha: string;
}

const RESEND_AFTER_SECONDS = 60;

const toast = (text: string) => CustomSnackBar.showCenterToast(text, AT_TOP);
const passwordUtils = new PasswordUtils();

/** The older way to an account: name, password and phone first, then the code from an SMS. */
export class RegisterController {
  readonly scope = new Scope();
  readonly countdown = new Countdown(this.scope);

  step: RegisterStep = "basicInfo";
  answers: Answers = { username: "", password: "", confirmPassword: "", phone: "", captcha: "" };
  errors: Partial<Answers> = {};
  agreeToProtocol = false;
  isRegistering = false;
  isSending = false;

  readonly #registration = new HostedRegistration();
  readonly #enterApp: () => void;

  constructor(enterApp: () => void) {
    this.#enterApp = enterApp;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  onOpen(): void {
    this.scope.add(() => bestEffort(this.#registration.abandon()));
  }

  get isFilledIn(): boolean {
    return Object.values(this.answers).some(Boolean);
  }

  setAnswer(name: keyof Answers, text: string): void {
    this.answers[name] = text;
    delete this.errors[name];
  }

  setPhone(text: string): void {
    this.setAnswer("phone", phoneDigits(text));
  }

  setCaptcha(text: string): void {
    this.setAnswer("captcha", codeDigits(text));
  }

  toggleAgreeToProtocol(): void {
    this.agreeToProtocol = !this.agreeToProtocol;
  }

  goTo(step: RegisterStep): void {
    this.step = step;
  }

  goToPreviousStep(): void {
    this.step = STEPS[STEPS.indexOf(this.step) - 1] ?? this.step;
  }

  /** The main button, on whichever step. */
  async handleRegister(): Promise<void> {
    if (this.isRegistering) return;
    if (this.step === "verification") return this.verify();

    this.errors = this.step === "basicInfo" ? this.basicInfoErrors() : this.phoneError();
    if (!this.agreeToProtocol) return toast(S.agreeAgreement);
    if (Object.keys(this.errors).length === 0) await this.signUp();
  }

  async sendCaptcha(): Promise<void> {
    if (this.isSending || this.countdown.isRunning) return;
    this.isSending = true;
    try {
      await this.#registration.sendCode();
      this.tellCodeSent();
    } catch (failure) {
      toast(sendFailure(failure));
    } finally {
      runInAction(() => (this.isSending = false));
    }
  }

  private async signUp(): Promise<void> {
    const { phone, password, username } = this.answers;
    await this.submit(async () => {
      // The service sends the first code by itself.
      await this.#registration.signUp({ phone: `+86${phone}`, password, name: username });
      this.tellCodeSent();
      this.goTo("verification");
    });
  }

  private async verify(): Promise<void> {
    const { captcha } = this.answers;
    if (captcha.length !== CODE_DIGITS) {
      this.errors = { captcha: S.input6DigitCaptcha };
      return;
    }
    await this.submit(async () => {
      const token = await this.#registration.verify(captcha);
      // Whoever leaves the page meanwhile has changed their mind.
      await session.signIn(token, this.scope.signal);
      this.#enterApp();
      CustomSnackBar.showNotice("注册成功", "恭喜！您已通过手机号注册成功");
    });
  }

  private async submit(work: () => Promise<void>): Promise<void> {
    this.isRegistering = true;
    try {
      await work();
    } catch (failure) {
      if (this.scope.ended) return;
      toast(signUpFailure(failure));
      if (isCodeVoid(failure)) this.askForNewCode();
    } finally {
      runInAction(() => (this.isRegistering = false));
    }
  }

  private askForNewCode(): void {
    this.setCaptcha("");
    this.countdown.stop();
  }

  private tellCodeSent(): void {
    this.setCaptcha("");
    this.countdown.start(RESEND_AFTER_SECONDS);
    const { phone } = this.answers;
    const masked = `${phone.slice(0, 3)}****${phone.slice(-4)}`;
    toast(`验证码已发送至您的手机 (+86${masked})，请注意查收`);
  }

  private basicInfoErrors(): Partial<Answers> {
    const { username, password, confirmPassword } = this.answers;
    return {
      ...(!username && { username: S.inputUsername }),
      ...(!passwordUtils.validatePassword(password) && {
        password: passwordUtils.getPasswordRequirementText(),
      }),
      ...(password !== confirmPassword && { confirmPassword: S.passwordMismatch }),
      ...this.phoneError(),
    };
  }

  private phoneError(): Partial<Answers> {
    return phoneProblem(this.answers.phone) ? { phone: S.validPhone } : {};
  }
}
