import { observer } from "mobx-react-lite";
import { GradientButton } from "../../../ui/GradientButton";
import { PASSWORD_RULE } from "../loginRules";
import type { LoginController } from "../LoginController";
import { AgreementSection } from "./AgreementSection";
import { AuthForm } from "./AuthForm";
import { AuthLogo } from "./AuthLogo";
import { PasswordField } from "./PasswordField";
import { PhoneField } from "./PhoneField";
import styles from "./RegisterForm.module.css";

export const RegisterForm = observer(({ controller }: { controller: LoginController }) => (
  <AuthForm className={styles.form} controller={controller} action={controller.sendRegisterSmsCode}>
    <AuthLogo />
    <h1 className={styles.title}>欢迎注册</h1>
    <div className={styles.fields}>
      <PhoneField controller={controller} />
      <PasswordField
        name="registerPassword"
        hint="请输入密码"
        autoComplete="new-password"
        value={controller.registerPassword}
        onText={(text) => controller.setPassword("registerPassword", text)}
      />
      <PasswordField
        name="registerConfirmPassword"
        hint="请确认密码"
        autoComplete="new-password"
        value={controller.registerConfirmPassword}
        onText={(text) => controller.setPassword("registerConfirmPassword", text)}
      />
    </div>
    <p className={styles.rule}>{PASSWORD_RULE}</p>
    <GradientButton type="submit" className={styles.button} busy={controller.proof.isSending}>
      立即注册
    </GradientButton>
    <AgreementSection controller={controller} />
    <button
      type="button"
      className={styles.toLogin}
      onClick={() => controller.setMode("verificationCodeInitial")}
    >
      已有账号? <span>去登录</span>
    </button>
  </AuthForm>
));
