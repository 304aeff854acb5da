import { observer } from "mobx-react-lite";
import { S } from "../../../i18n/S";
import { groupPhone } from "./groupPhone";
import type { RegisterController } from "./RegisterController";
import { TextField } from "../../../ui/form/TextField";
import styles from "./RegisterPage.module.css";

export const VerificationStep = observer(({ controller }: { controller: RegisterController }) => {
  const { answers, errors, countdown } = controller;

  return (
    <>
      <h2>{S.phoneVerification}</h2>
      <div className={styles.phone}>
        <strong>{groupPhone(answers.phone)}</strong>
        <button type="button" onClick={() => controller.goTo("basicInfo")}>
          {S.modify}
        </button>
      </div>
      <TextField
        autoFocus
        label={S.verificationCode}
        className={styles.code}
        inputMode="numeric"
        autoComplete="one-time-code"
        hint="000000"
        value={answers.captcha}
        error={errors.captcha}
        onText={controller.setCaptcha}
      >
        <button
          type="button"
          className={styles.send}
          disabled={countdown.isRunning || controller.isSending}
          onClick={() => void controller.sendCaptcha()}
        >
          {countdown.isRunning ? `${countdown.secondsLeft} 秒` : S.sendCode}
        </button>
      </TextField>
      <p className={styles.hint}>{S.captchaSent("手机号")}</p>
    </>
  );
});
