/*
 * Asks for the code sent to the phone shown above it. Submitting is left to the page's form, while
 * the field's own button requests another code. The button for changing the number leads to the
 * first step, not the previous one.
 */
import { observer } from "mobx-react-lite";
import { S } from "../../../i18n/S";
import { SmsCodeField } from "../components/SmsCodeField";
import { groupPhone } from "./groupPhone";
import type { RegisterController } from "./RegisterController";
import styles from "./RegisterPage.module.css";

export const VerificationStep = observer(({ controller }: { controller: RegisterController }) => {
  const { answers, errors, proof } = controller;

  // onText replaces the field's default, proof.setCode, because setCaptcha also clears the error.
  return (
    <>
      <h2>{S.phoneVerification}</h2>
      <div className={styles.phone}>
        <strong>{groupPhone(answers.phone)}</strong>
        <button type="button" onClick={() => controller.goTo("basicInfo")}>
          {S.modify}
        </button>
      </div>
      <SmsCodeField
        autoFocus
        label={S.verificationCode}
        className={styles.code}
        hint="000000"
        error={errors.captcha}
        proof={proof}
        send={controller.sendCaptcha}
        waiting={(secondsLeft) => `${secondsLeft} 秒`}
        onText={controller.setCaptcha}
      />
      <p className={styles.hint}>{S.captchaSent("手机号")}</p>
    </>
  );
});
