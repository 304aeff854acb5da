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
import { inviteCode } from "../../saved/inviteCode";
import { GStorage } from "../../storage/GStorage";
import { readSetting } from "../../storage/settings";
import { AT_TOP, CustomSnackBar } from "../../ui/CustomSnackBar";
import {
  codeProblem,
  isPhoneTaken,
  newPasswordProblem,
  normalizePhone,
  phoneDigits,
  phoneProblem,
  smsFailureText,
} from "./loginRules";
import { recoverRegistration } from "./recoverRegistration";
import { PhoneProof } from "./PhoneProof";

export type LoginFormMode =
  | "verificationCodeInitial"
  | "verificationCodeInput"
  | "password"
  | "register"
  | "registerVerifyCode";

interface Surroundings {
  askForConsent(): Promise<boolean>;
  enterApp(): void;
}

const ACCOUNT_LENGTH = 64;

const toast = (text: string) => CustomSnackBar.showCenterToast(text, AT_TOP);

export class LoginController {
  readonly scope = new Scope();
  readonly proof = new PhoneProof(this.scope);

  mode: LoginFormMode = "verificationCodeInitial";
  agreeToProtocol = false;

  phone = "";
  password = "";
  registerPassword = "";
  registerConfirmPassword = "";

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

  setPhone(text: string): void {
    this.phone = this.mode === "password" ? text.slice(0, ACCOUNT_LENGTH) : phoneDigits(text);
    this.proof.drop();
  }

  setPassword(
    field: "password" | "registerPassword" | "registerConfirmPassword",
    text: string,
  ): void {
    this[field] = text;
  }

  get canReturnToForm(): boolean {
    return this.mode === "registerVerifyCode";
  }

  returnToForm(): void {
    this.mode = "register";
  }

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

    if (await this.sendCode(phone))
      this.advance("verificationCodeInitial", "verificationCodeInput");
  }

  async doSmsCodeLogin(): Promise<void> {
    const phone = normalizePhone(this.phone);
    const problem = phoneProblem(phone) ?? codeProblem(this.proof.code);
    if (problem) return toast(problem);

    await this.signIn(phone, () => loginWithPhoneCode(phone, this.proof.code));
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

    if (await this.sendCode(phone)) this.advance("register", "registerVerifyCode");
  }

  /** Shows no message, even if it fails. */
  async resendRegisterSmsCode(): Promise<void> {
    await this.proof.send(
      () => sendPhoneSms(normalizePhone(this.phone)),
      () => {},
    );
  }

  /** Creates the account. The person then has to sign in. */
  async doRegister(): Promise<void> {
    const problem = codeProblem(this.proof.code);
    if (problem) return toast(problem);

    await this.submit("注册失败，请稍后重试", async () => {
      const phone = normalizePhone(this.phone);
      const password = this.registerPassword;
      await registerWithPassword({
        phone,
        smsCode: this.proof.code,
        password,
        confirmPassword: this.registerConfirmPassword,
        inviteCode: inviteCode.pending ?? undefined,
      }).catch((failure: unknown) => recoverRegistration(failure, phone, password));
      void inviteCode.clear();
      toast("注册成功");
      this.setMode("verificationCodeInitial");
    });
  }

  private async sendCode(phone: string): Promise<boolean> {
    const isSent = await this.proof.send(
      () => sendPhoneSms(phone),
      (failure) => toast(smsFailureText(failure)),
    );
    if (isSent) toast("验证码已发送，请注意查收");
    return isSent;
  }

  private signIn(phone: string, fetchToken: () => Promise<string>): Promise<void> {
    return this.submit("登录失败，请稍后重试", async () => {
      const token = await fetchToken();
      await session.signIn(token, this.scope.signal);
      void GStorage.userInfo.put("phone", phone);
      if (!this.scope.ended) this.#surroundings.enterApp();
    });
  }

  private submit(failureFallback: string, work: () => Promise<void>): Promise<void> {
    return this.proof.submit(work, (failure) => {
      toast(messageOf(failure, failureFallback));
      if (isPhoneTaken(failure)) this.setMode("verificationCodeInitial");
    });
  }

  private advance(from: LoginFormMode, to: LoginFormMode): void {
    if (this.mode === from) this.mode = to;
  }
}
