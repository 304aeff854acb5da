import { makeAutoObservable, runInAction } from "mobx";
import { messageOf } from "../../api/ApiError";
import {
  loginWithPassword,
  loginWithPhoneCode,
  registerWithPassword,
  sendPhoneSms,
} from "../../api/login";
import { session } from "../../api/Session";
import { Scope } from "../../kernel/Scope";
import { H5InviteUserCodeCache } from "../../saved/H5InviteUserCodeCache";
import { GStorage } from "../../storage/GStorage";
import { readSetting } from "../../storage/settings";
import { AT_TOP, CustomSnackBar } from "../../ui/CustomSnackBar";
import { Countdown } from "./Countdown";
import {
  codeDigits,
  codeProblem,
  isCodeVoid,
  isPhoneTaken,
  newPasswordProblem,
  normalizePhone,
  phoneDigits,
  phoneProblem,
  smsFailureText,
} from "./loginRules";

export type LoginFormMode =
  | "verificationCodeInitial"
  | "verificationCodeInput"
  | "password"
  | "register"
  | "registerVerifyCode";

interface Surroundings {
  /** Shows the agreements and gives the answer. */
  askForConsent(): Promise<boolean>;
  /** Goes on to the app, as someone who is signed in. */
  enterApp(): void;
}

const RESEND_AFTER_SECONDS = 60;
const ACCOUNT_LENGTH = 64;

const toast = (text: string) => CustomSnackBar.showCenterToast(text, AT_TOP);

/** Signing in by SMS code or password, and creating an account. */
export class NewLoginController {
  readonly scope = new Scope();
  readonly smsCountdown = new Countdown(this.scope);
  readonly registerCountdown = new Countdown(this.scope);

  mode: LoginFormMode = "verificationCodeInitial";
  agreeToProtocol = false;
  /** A code is on its way, for whichever form. */
  isSendingCode = false;
  /** A login or a registration is on its way. */
  isSubmitting = false;

  /** One number for all forms. */
  phone = "";
  smsCode = "";
  password = "";
  registerPassword = "";
  registerConfirmPassword = "";
  registerCode = "";

  readonly #surroundings: Surroundings;

  constructor(surroundings: Surroundings) {
    this.#surroundings = surroundings;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  onOpen(): void {
    session.prepareSignIn();
  }

  setMode(mode: LoginFormMode): void {
    this.mode = mode;
  }

  toggleAgreeToProtocol(): void {
    this.agreeToProtocol = !this.agreeToProtocol;
  }

  /** Accounts may go by other names than a mobile number, so the password form takes any text. */
  setPhone(text: string): void {
    this.phone = this.mode === "password" ? text.slice(0, ACCOUNT_LENGTH) : phoneDigits(text);
    this.askForNewCode();
  }

  setCode(field: "smsCode" | "registerCode", text: string): void {
    this[field] = codeDigits(text);
  }

  setPassword(
    field: "password" | "registerPassword" | "registerConfirmPassword",
    text: string,
  ): void {
    this[field] = text;
  }

  get isFilledIn(): boolean {
    return this.phone !== "";
  }

  /** While the code is asked for, a wrong number can still be put right. */
  get canReturnToForm(): boolean {
    return this.mode === "registerVerifyCode";
  }

  returnToForm(): void {
    this.mode = "register";
  }

  /** Runs the action once the person has agreed, now or before. */
  async ensureAgreement(action: () => Promise<void>): Promise<void> {
    if (!this.agreeToProtocol || !readSetting("privacyAccepted")) {
      if (!(await this.#surroundings.askForConsent())) return;
      runInAction(() => (this.agreeToProtocol = true));
    }
    await action();
  }

  async sendSmsCode(): Promise<void> {
    const phone = normalizePhone(this.phone);
    const problem = phoneProblem(phone);
    if (problem) return toast(problem);

    if (await this.sendCode(phone, this.smsCountdown))
      this.advance("verificationCodeInitial", "verificationCodeInput");
  }

  async doSmsCodeLogin(): Promise<void> {
    const phone = normalizePhone(this.phone);
    const problem = phoneProblem(phone) ?? codeProblem(this.smsCode);
    if (problem) return toast(problem);

    await this.signIn(phone, () => loginWithPhoneCode(phone, this.smsCode));
  }

  async doPasswordLogin(): Promise<void> {
    const phone = normalizePhone(this.phone);
    if (!phone) return toast("请输入手机号");
    if (!this.password) return toast("请输入密码");

    await this.signIn(phone, () => loginWithPassword(phone, this.password));
  }

  async sendRegisterSmsCode(): Promise<void> {
    const phone = normalizePhone(this.phone);
    const problem =
      phoneProblem(phone) ??
      newPasswordProblem(this.registerPassword, this.registerConfirmPassword);
    if (problem) return toast(problem);

    if (await this.sendCode(phone, this.registerCountdown))
      this.advance("register", "registerVerifyCode");
  }

  /** Says nothing: the countdown that starts again is the answer. */
  async resendRegisterSmsCode(): Promise<void> {
    await this.sendCode(normalizePhone(this.phone), this.registerCountdown, () => {});
  }

  /** The person signs in afterwards, with a code sent to the same number. */
  async doRegister(): Promise<void> {
    const problem = codeProblem(this.registerCode);
    if (problem) return toast(problem);

    await this.submit("注册失败，请稍后重试", async () => {
      await registerWithPassword({
        phone: normalizePhone(this.phone),
        smsCode: this.registerCode,
        password: this.registerPassword,
        confirmPassword: this.registerConfirmPassword,
        inviteCode: H5InviteUserCodeCache.pendingOrNull ?? undefined,
      });
      void H5InviteUserCodeCache.clear();
      toast("注册成功");
      this.setMode("verificationCodeInitial");
    });
  }

  private async sendCode(phone: string, countdown: Countdown, tell = toast): Promise<boolean> {
    if (this.isSendingCode) return false;
    this.isSendingCode = true;
    try {
      await sendPhoneSms(phone);
      // A number that was put right meanwhile has yet to get its own.
      if (normalizePhone(this.phone) !== phone) return false;
      this.dropCodes();
      countdown.start(RESEND_AFTER_SECONDS);
      tell("验证码已发送，请注意查收");
      return true;
    } catch (failure) {
      tell(smsFailureText(failure));
      return false;
    } finally {
      runInAction(() => (this.isSendingCode = false));
    }
  }

  private signIn(phone: string, fetchToken: () => Promise<string>): Promise<void> {
    return this.submit("登录失败，请稍后重试", async () => {
      const token = await fetchToken();
      // Whoever leaves the page meanwhile has changed their mind.
      await session.signIn(token, this.scope.signal);
      void GStorage.userInfo.put("phone", phone);
      if (!this.scope.ended) this.#surroundings.enterApp();
    });
  }

  private async submit(failureFallback: string, work: () => Promise<void>): Promise<void> {
    if (this.isSubmitting) return;
    this.isSubmitting = true;
    try {
      await work();
    } catch (failure) {
      if (this.scope.ended) return;
      toast(messageOf(failure, failureFallback));
      if (isCodeVoid(failure)) this.askForNewCode();
      if (isPhoneTaken(failure)) this.setMode("verificationCodeInitial");
    } finally {
      runInAction(() => (this.isSubmitting = false));
    }
  }

  private askForNewCode(): void {
    this.dropCodes();
    this.smsCountdown.stop();
    this.registerCountdown.stop();
  }

  /** A number has one code, whichever form asked for it. */
  private dropCodes(): void {
    this.smsCode = "";
    this.registerCode = "";
  }

  /** Unless the person has gone to another form meanwhile. */
  private advance(from: LoginFormMode, to: LoginFormMode): void {
    if (this.mode === from) this.mode = to;
  }
}
