/*
 * Logs in by SMS code with one form that serves two phases. At first submitting requests a code;
 * once the controller's mode is verificationCodeInput, the code field appears and submitting logs
 * in.
 */
import { observer } from "mobx-react-lite";
import { GradientButton } from "../../../ui/GradientButton";
import type { LoginController } from "../LoginController";
import { AuthForm } from "./AuthForm";
import { FormLinks } from "./FormLinks";
import styles from "./LoginForm.module.css";
import { LoginFormHeader } from "./LoginFormHeader";
import { SmsCodeField } from "./SmsCodeField";

const BY_PASSWORD = { label: "密码登录", mode: "password" } as const;

export const SmsCodeLoginForm = observer(({ controller }: { controller: LoginController }) => {
  // Action, field, busy state and label must all follow this one flag, or the button could show
  // one phase and run the other. The field mounts when the flag turns true, which is when
  // autoFocus takes effect.
  const hasCode = controller.mode === "verificationCodeInput";

  return (
    <AuthForm
      className={styles.form}
      controller={controller}
      action={hasCode ? controller.doSmsCodeLogin : controller.sendSmsCode}
    >
      <LoginFormHeader controller={controller} />
      {hasCode && <SmsCodeField proof={controller.proof} send={controller.sendSmsCode} autoFocus />}
      <GradientButton
        type="submit"
        busy={hasCode ? controller.proof.isSubmitting : controller.proof.isSending}
      >
        {hasCode ? "登录" : "获取验证码"}
      </GradientButton>
      <FormLinks controller={controller} otherLogin={BY_PASSWORD} />
    </AuthForm>
  );
});
