/*
 * Shows the ways to receive a code, with the phone fixed as the choice, and lets the number be
 * corrected. Submitting here signs up again, and the controller checks the phone alone.
 */
import { observer } from "mobx-react-lite";
import { S } from "../../../i18n/S";
import type { RegisterController } from "./RegisterController";
import styles from "./RegisterPage.module.css";
import { RegisterPhoneField } from "./RegisterPhoneField";

export const VerificationMethodStep = observer(
  ({ controller }: { controller: RegisterController }) => (
    <>
      <h2>选择验证方式</h2>
      <fieldset className={styles.methods}>
        {/* The login service sends codes to phones only. */}
        <Method title={S.emailVerification} description="通过邮箱接收验证码" disabled />
        <Method title={S.phoneVerification} description="通过手机短信接收验证码" checked />
      </fieldset>
      <RegisterPhoneField controller={controller} />
    </>
  ),
);

interface MethodProps {
  title: string;
  description: string;
  checked?: boolean;
  disabled?: boolean;
}

/**
 * The choice comes from the props and a click doesn't change it. readOnly tells React that checked
 * without onChange is intended. The shared name makes the radios one group.
 */
function Method({ title, description, checked = false, disabled }: MethodProps) {
  return (
    <label className={styles.method}>
      <span>
        <strong>{title}</strong>
        <small>{description}</small>
      </span>
      <input type="radio" name="method" checked={checked} disabled={disabled} readOnly />
    </label>
  );
}
