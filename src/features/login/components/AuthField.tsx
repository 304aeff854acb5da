import type { InputHTMLAttributes, ReactNode } from "react";
import styles from "./AuthField.module.css";

interface Props extends Omit<InputHTMLAttributes<HTMLInputElement>, "onChange"> {
  /** Shown while the field is empty, and what a screen reader calls it. */
  hint: string;
  onText: (text: string) => void;
  /** A button at the field's end. */
  suffixIcon?: ReactNode;
}

export function AuthField({ hint, onText, suffixIcon, ...input }: Props) {
  return (
    <div className={styles.field}>
      <input
        {...input}
        placeholder={hint}
        aria-label={hint}
        onChange={(event) => onText(event.target.value)}
      />
      {/* A tap on the button leaves the focus, and so the keyboard, where it is. */}
      <span onMouseDown={(event) => event.preventDefault()}>{suffixIcon}</span>
    </div>
  );
}
