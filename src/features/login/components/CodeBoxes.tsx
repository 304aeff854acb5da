import type { SyntheticEvent } from "react";
import { CODE_DIGITS } from "../loginRules";
import styles from "./CodeBoxes.module.css";

interface Props {
  code: string;
  onText: (text: string) => void;
}

/**
 * Boxes that only look like fields. An invisible field in front of them takes taps, pastes and codes from
 * messages.
 */
export function CodeBoxes({ code, onText }: Props) {
  return (
    <div className={styles.boxes}>
      <input
        autoFocus
        name="registerCode"
        inputMode="numeric"
        autoComplete="one-time-code"
        aria-label="6位验证码"
        value={code}
        onChange={(event) => onText(event.target.value)}
        onSelect={keepCaretAtEnd}
      />
      {Array.from({ length: CODE_DIGITS }, (_, position) => (
        <span key={position} aria-hidden data-next={position === code.length}>
          {code[position]}
        </span>
      ))}
    </div>
  );
}

/** Keeps the invisible caret behind the last digit, wherever a tap falls. */
function keepCaretAtEnd({ currentTarget: field }: SyntheticEvent<HTMLInputElement>) {
  const { selectionStart, selectionEnd, value } = field;
  if (selectionStart === selectionEnd && selectionEnd !== value.length)
    field.setSelectionRange(value.length, value.length);
}
