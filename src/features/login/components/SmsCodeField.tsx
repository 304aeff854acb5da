import { observer } from "mobx-react-lite";
import type { Countdown } from "../Countdown";
import { TextField } from "../../../ui/form/TextField";
import styles from "./SmsCodeField.module.css";

interface Props {
  controller: {
    readonly smsCode: string;
    readonly smsCountdown: Countdown;
    readonly isSendingCode: boolean;
    setCode(field: "smsCode", text: string): void;
    sendSmsCode(): Promise<void>;
  };
}

export const SmsCodeField = observer(({ controller }: Props) => (
  <TextField
    name="smsCode"
    inputMode="numeric"
    autoComplete="one-time-code"
    hint="请输入验证码"
    value={controller.smsCode}
    onText={(text) => controller.setCode("smsCode", text)}
  >
    <SendButton controller={controller} />
  </TextField>
));

const SendButton = observer(({ controller }: Props) => {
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
