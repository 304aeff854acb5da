import { observer } from "mobx-react-lite";
import { GradientButton } from "../../../ui/GradientButton";
import type { LoginController } from "../LoginController";
import { AuthForm } from "./AuthForm";
import { FormLinks } from "./FormLinks";
import styles from "./LoginForm.module.css";
import { LoginFormHeader } from "./LoginFormHeader";
import { PasswordField } from "./PasswordField";

const BY_CODE = { label: "验证码登录", mode: "verificationCodeInitial" } as const;

export const PasswordLoginForm = observer(({ controller }: { controller: LoginController }) => (
  <AuthForm className={styles.form} controller={controller} action={controller.doPasswordLogin}>
    <LoginFormHeader controller={controller} />
    <PasswordField
      name="password"
      hint="请输入登录密码"
      autoComplete="current-password"
      value={controller.password}
      onText={(text) => controller.setPassword("password", text)}
    />
    <GradientButton type="submit" busy={controller.proof.isSubmitting}>
      立即登录
    </GradientButton>
    <FormLinks controller={controller} otherLogin={BY_CODE} />
  </AuthForm>
));
