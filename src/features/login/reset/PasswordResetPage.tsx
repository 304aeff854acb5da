/*
 * Shows the form for a new password and passes its input on to PasswordResetController. The fields
 * display the controller's observable text and report each change back to it, so the page keeps no
 * state of its own. Checks and messages come from submit(), since noValidate turns off those of
 * the browser.
 */
import { observer } from "mobx-react-lite";
import { usePageController } from "../../../kernel/PageContext";
import { GradientButton } from "../../../ui/GradientButton";
import { TitleBar } from "../../../ui/TitleBar";
import { PasswordField } from "../components/PasswordField";
import { SmsCodeField } from "../components/SmsCodeField";
import { PASSWORD_RULE } from "../loginRules";
import { PasswordResetController } from "./PasswordResetController";
import styles from "./PasswordResetPage.module.css";

export const PasswordResetPage = observer(() => {
  // The setters and sendSmsCode are handed to the fields without their object, which works only
  // because the controller binds its methods (autoBind).
  const reset = usePageController(() => new PasswordResetController());

  return (
    <main className={styles.page}>
      <TitleBar title="重置密码" />
      <form
        className={styles.form}
        noValidate
        onSubmit={(event) => {
          // Otherwise the browser would send the form itself and load the page anew.
          event.preventDefault();
          void reset.submit();
        }}
      >
        <PasswordField
          name="password"
          hint="请输入新密码"
          autoComplete="new-password"
          value={reset.password}
          onText={reset.setPassword}
        />
        <PasswordField
          name="confirmation"
          hint="请再次输入新密码"
          autoComplete="new-password"
          value={reset.confirmation}
          onText={reset.setConfirmation}
        />
        <SmsCodeField proof={reset.proof} send={reset.sendSmsCode} />
        <p>{PASSWORD_RULE}</p>
        <GradientButton type="submit">立即重置</GradientButton>
      </form>
    </main>
  );
});
