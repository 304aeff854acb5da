/*
 * Asks for the SMS code sent to the controller's phone and registers with it. Typing goes out
 * through proof.setCode and comes back as proof.code, while submitting the form hands over to
 * doRegister. Sending another code bypasses the form and calls resendRegisterSmsCode.
 */
import { observer } from "mobx-react-lite";
import { GradientButton } from "../../../ui/GradientButton";
import type { LoginController } from "../LoginController";
import { AuthForm } from "./AuthForm";
import { AuthLogo } from "./AuthLogo";
import { CodeBoxes } from "./CodeBoxes";
import styles from "./RegisterVerifyCodeView.module.css";

export const RegisterVerifyCodeView = observer(
  ({ controller }: { controller: LoginController }) => (
    <AuthForm className={styles.form} controller={controller} action={controller.doRegister}>
      <AuthLogo />
      <h1 className={styles.title}>请输入验证码</h1>
      <p className={styles.quiet}>短信验证码已发送至 {controller.phone}</p>
      <CodeBoxes code={controller.proof.code} onText={controller.proof.setCode} />
      <ResendLine controller={controller} />
      <GradientButton type="submit" className={styles.button} busy={controller.proof.isSubmitting}>
        立即注册
      </GradientButton>
    </AuthForm>
  ),
);

/**
 * Observes the countdown on its own, so a tick of secondsLeft renders this line and not the form
 * around it. It can stand below its user because the name is only read at render, after the module
 * has run.
 */
const ResendLine = observer(({ controller }: { controller: LoginController }) => {
  const { isRunning, secondsLeft } = controller.proof.countdown;

  return (
    <p className={styles.quiet}>
      收不到验证码?
      <button
        type="button"
        className={styles.resend}
        disabled={isRunning || controller.proof.isSending}
        // Keeps the focus in the boxes, where the next code is typed.
        onMouseDown={(event) => event.preventDefault()}
        onClick={() => void controller.resendRegisterSmsCode()}
      >
        重新发送{isRunning && ` ${secondsLeft} s`}
      </button>
    </p>
  );
});
