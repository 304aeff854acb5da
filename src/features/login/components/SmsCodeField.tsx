import { observer } from "mobx-react-lite";
import type { NewLoginController } from "../NewLoginController";
import { AuthField } from "./AuthField";
import styles from "./SmsCodeField.module.css";

export const SmsCodeField = observer(({ controller }: { controller: NewLoginController }) => (
  <AuthField
    name="smsCode"
    inputMode="numeric"
    autoComplete="one-time-code"
    hint="请输入验证码"
    value={controller.smsCode}
    onText={(text) => controller.setCode("smsCode", text)}
    suffixIcon={<SendButton controller={controller} />}
  />
));

const SendButton = observer(({ controller }: { controller: NewLoginController }) => {
  const { isRunning, secondsLeft } = controller.smsCountdown;

  return (
    <button
      type="button"
      className={styles.send}
      disabled={isRunning || controller.isSendingCode}
      data-waiting={isRunning}
      onClick={() => void controller.sendSmsCode()}
    >
      {isRunning ? (
        <>
          重新发送<b>({secondsLeft}s)</b>
        </>
      ) : (
        "发送验证码"
      )}
    </button>
  );
});
