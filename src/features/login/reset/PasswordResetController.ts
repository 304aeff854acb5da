import { makeAutoObservable, runInAction } from "mobx";
import { messageOf } from "../../../api/ApiError";
import { resetPasswordBySms, sendPhoneSms } from "../../../api/login";
import { session } from "../../../api/Session";
import { pages } from "../../../kernel/PageStack";
import { Scope } from "../../../kernel/Scope";
import { GStorage } from "../../../storage/GStorage";
import { AT_TOP, CustomSnackBar } from "../../../ui/CustomSnackBar";
import { PasswordUtils } from "../../../ui/passwordRule";
import { showLoading } from "../../../ui/showLoading";
import { Countdown } from "../Countdown";
import { codeDigits, codeProblem, isCodeVoid, PASSWORD_RULE } from "../loginRules";

const RESEND_AFTER_SECONDS = 60;
const NO_PHONE = "请先绑定手机号";

const passwordUtils = new PasswordUtils();
const toast = (text: string) => CustomSnackBar.showCenterToast(text, AT_TOP);

/** Gives the signed-in person another password, once they have shown that the account's phone is theirs. */
export class PasswordResetController {
  readonly scope = new Scope();
  readonly smsCountdown = new Countdown(this.scope);
  password = "";
  confirmation = "";
  smsCode = "";
  isSendingCode = false;

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get isFilledIn(): boolean {
    return this.password !== "";
  }

  onOpen(): void {
    session.requireLogin();
  }

  setPassword(text: string): void {
    this.password = text;
  }

  setConfirmation(text: string): void {
    this.confirmation = text;
  }

  setCode(_field: "smsCode", text: string): void {
    this.smsCode = codeDigits(text);
  }

  async sendSmsCode(): Promise<void> {
    const phone = ownPhone();
    if (!phone) return toast(NO_PHONE);
    if (this.isSendingCode || this.smsCountdown.isRunning) return;
    this.isSendingCode = true;
    try {
      await sendPhoneSms(phone);
      this.setCode("smsCode", "");
      toast("验证码已发送");
      this.smsCountdown.start(RESEND_AFTER_SECONDS);
    } catch (failure) {
      toast(`发送失败: ${messageOf(failure)}`);
    } finally {
      runInAction(() => (this.isSendingCode = false));
    }
  }

  async submit(): Promise<void> {
    const password = this.password.trim();
    const phone = ownPhone();
    const problem = this.problemWith(password) ?? codeProblem(this.smsCode);
    if (problem) return toast(problem);
    if (!phone) return toast(NO_PHONE);

    const uncover = showLoading("重置中");
    try {
      await resetPasswordBySms(phone, this.smsCode, password, password);
    } catch (failure) {
      uncover();
      if (isCodeVoid(failure)) this.askForNewCode();
      return toast(`重置失败: ${messageOf(failure)}`);
    }
    // The server has ended all logins with the old one.
    toast("密码重置成功，请重新登录");
    void session.logout();
    pages.reset("/");
  }

  private askForNewCode(): void {
    this.setCode("smsCode", "");
    this.smsCountdown.stop();
  }

  private problemWith(password: string): string | undefined {
    if (!password) return "请输入新密码";
    if (!passwordUtils.validatePassword(password)) return PASSWORD_RULE;
    return password === this.confirmation.trim() ? undefined : "两次输入的密码不一致";
  }
}

/** As the login service knows it, or as it was typed at the last login here. */
function ownPhone(): string {
  const phone = session.currentUser?.phone || GStorage.userInfo.get("phone", "");
  return phone.replace(/^\+86/, "").trim();
}
