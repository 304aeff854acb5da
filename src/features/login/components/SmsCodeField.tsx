import { observer } from "mobx-react-lite";
import { useRef } from "react";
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
  autoFocus?: boolean;
}

export const SmsCodeField = observer(({ controller, autoFocus }: Props) => {
  const { isSendingCode, smsCountdown } = controller;
  const { isRunning, secondsLeft } = smsCountdown;
  const field = useRef<HTMLInputElement>(null);

  function send() {
    field.current!.focus();
    void controller.sendSmsCode();
  }

  return (
    <TextField
      ref={field}
      name="smsCode"
      inputMode="numeric"
      autoComplete="one-time-code"
      autoFocus={autoFocus}
      hint="请输入验证码"
      value={controller.smsCode}
      onText={(text) => controller.setCode("smsCode", text)}
    >
      <button
        type="button"
        className={styles.send}
        disabled={isRunning || isSendingCode}
        data-waiting={isRunning}
        onClick={send}
      >
        {isRunning ? (
          <>
            重新发送<b>({secondsLeft}s)</b>
          </>
        ) : (
          "发送验证码"
        )}
      </button>
    </TextField>
  );
});
