/*
 * Resets the password of the signed-in person by a code sent to the bound phone. The form fills in
 * the password, its confirmation and the code in proof; submit() checks them, sends the reset and,
 * if that fails, finds out whether it worked all the same. Success ends the login and goes back to
 * the start page, while failure leaves the form as it is for another try.
 */
import { makeAutoObservable } from "mobx";
import { isLost, messageOf } from "../../../api/ApiError";
import { loginWithPassword, resetPasswordBySms, sendPhoneSms } from "../../../api/login";
import { session } from "../../../api/Session";
import { pages } from "../../../kernel/PageStack";
import { Scope } from "../../../kernel/Scope";
import { ownPhone } from "../../../services/ownPhone";
import { ownProfile } from "../../../services/ownProfile";
import { GStorage } from "../../../storage/GStorage";
import { AT_TOP, CustomSnackBar } from "../../../ui/CustomSnackBar";
import { showLoading } from "../../../ui/showLoading";
import { codeProblem, isCodeVoid, passwordProblem } from "../loginRules";
import { PhoneProof } from "../PhoneProof";

const NO_PHONE = "请先绑定手机号";
const UNCLEAR = "未能确认是否已重置，请检查网络后重试";

const toast = (text: string) => CustomSnackBar.showCenterToast(text, AT_TOP);

export class PasswordResetController {
  readonly scope = new Scope();
  /**
   * Needs scope, so it has to be declared after it.
   */
  readonly proof = new PhoneProof(this.scope);
  password = "";
  confirmation = "";

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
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

  async sendSmsCode(): Promise<void> {
    const phone = boundPhone();
    if (!phone) return toast(NO_PHONE);
    const isSent = await this.proof.send(
      () => sendPhoneSms(phone),
      (failure) => toast(`发送失败: ${messageOf(failure)}`),
    );
    if (isSent) toast("验证码已发送");
  }

  async submit(): Promise<void> {
    // Only the trimmed password is checked, sent and tried, so spaces around it don't count.
    const password = this.password.trim();
    const phone = boundPhone();
    const problem = this.problemWith(password) ?? codeProblem(this.proof.code);
    if (problem) return toast(problem);
    if (!phone) return toast(NO_PHONE);

    const uncover = showLoading("重置中");
    try {
      await resetPasswordBySms(phone, this.proof.code, password, password);
    } catch (failure) {
      // The login attempt comes second, because it proves nothing alone: it also succeeds after a
      // failed reset if the new password equals the old one.
      if (!(await isInDoubt(failure)) || !(await isPasswordOf(phone, password))) {
        uncover();
        if (isCodeVoid(failure)) this.proof.drop();
        return toast(isLost(failure) ? UNCLEAR : `重置失败: ${messageOf(failure)}`);
      }
    }
    // The server ends all of the account's logins when the password is reset.
    toast("密码重置成功，请重新登录");
    // Ends the login without a logout, which would delete what the person hasn't sent yet.
    void session.endLogin();
    pages.reset("/");
  }

  private problemWith(password: string): string | undefined {
    if (!password) return "请输入新密码";
    const isConfirmed = password === this.confirmation.trim();
    // A broken password rule is told before a mismatch.
    return passwordProblem(password) ?? (isConfirmed ? undefined : "两次输入的密码不一致");
  }
}

/** Whether the reset may have worked in spite of this error. A successful reset ends all logins. */
async function isInDoubt(failure: unknown): Promise<boolean> {
  if (isLost(failure)) return true;
  // Has to finish before isAuthenticated is read, since a login ended by the server shows only
  // after a call.
  await ownProfile.refresh();
  return !session.isAuthenticated;
}

/**
 * A failure of any kind counts as no, even a lost connection.
 */
const isPasswordOf = (phone: string, password: string) =>
  loginWithPassword(phone, password).then(
    () => true,
    () => false,
  );

/**
 * An empty result means that no phone is bound. The country code is cut off, so "+86 123" becomes
 * "123".
 */
function boundPhone(): string {
  const phone = ownPhone() || GStorage.userInfo.get("phone", "");
  return phone.replace(/^\+86/, "").trim();
}
