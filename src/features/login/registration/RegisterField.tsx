/*
 * Renders a labelled input with its error and an optional button. The generated id ties label,
 * input and error together; it follows the spread props, so a caller's id can't break that. The
 * error paragraph stays mounted when empty, so screen readers can announce text that appears.
 */
import { type InputHTMLAttributes, type ReactNode, useId } from "react";
import styles from "./RegisterField.module.css";

interface Props extends Omit<InputHTMLAttributes<HTMLInputElement>, "onChange"> {
  label: string;
  error?: string | undefined;
  onText: (text: string) => void;
  /** A button at the field's end. */
  children?: ReactNode;
}

export function RegisterField({ label, error, onText, children, ...input }: Props) {
  const id = useId();

  return (
    <div className={styles.field}>
      <label htmlFor={id}>{label}</label>
      <div className={styles.box} data-wrong={Boolean(error)}>
        <input
          {...input}
          id={id}
          aria-invalid={Boolean(error)}
          aria-describedby={`${id}-error`}
          onChange={(event) => onText(event.target.value)}
        />
        {children}
      </div>
      <p id={`${id}-error`} className={styles.error} aria-live="polite">
        {error}
      </p>
    </div>
  );
}
