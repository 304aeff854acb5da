/*
 * Combines the input for an SMS code with the button that requests another one. The proof supplies
 * the code, the countdown and the sending state, and the caller supplies the request itself.
 * Further TextField props are spread after the defaults, so a caller can replace the hint or even
 * onText.
 */
import { observer } from "mobx-react-lite";
import { type ComponentProps, type ReactNode, useRef } from "react";
import { S } from "../../../i18n/S";
import { TextField } from "../../../ui/form/TextField";
import type { PhoneProof } from "../PhoneProof";
import styles from "./SmsCodeField.module.css";

interface Props extends Partial<ComponentProps<typeof TextField>> {
  proof: PhoneProof;
  send: () => Promise<void>;
  /** What the button shows during the countdown. */
  waiting?: (secondsLeft: number) => ReactNode;
}

export const SmsCodeField = observer(({ proof, send, waiting = again, ...field }: Props) => {
  const { isRunning, secondsLeft } = proof.countdown;
  const input = useRef<HTMLInputElement>(null);

  // The focus moves first, because the button is disabled while a code is being sent and is no
  // place to leave it. Nothing awaits send, so it has to deal with its own failures.
  function sendAnother() {
    input.current!.focus();
    void send();
  }

  return (
    <TextField
      ref={input}
      name="smsCode"
      inputMode="numeric"
      autoComplete="one-time-code"
      hint="请输入验证码"
      value={proof.code}
      onText={proof.setCode}
      {...field}
    >
      <button
        type="button"
        className={styles.send}
        disabled={isRunning || proof.isSending}
        data-waiting={isRunning}
        onClick={sendAnother}
      >
        {isRunning ? waiting(secondsLeft) : S.sendCode}
      </button>
    </TextField>
  );
});

const again = (secondsLeft: number) => (
  <>
    重新发送<b>({secondsLeft}s)</b>
  </>
);
