/*
 * Joins a label, a control and an error message into one form field. `Field` makes the ids and
 * hands them to `children`, which must put them on the control, or the label and the message
 * wouldn't belong to it.
 */
import { type MouseEvent, type ReactNode, useId } from "react";
import styles from "./Field.module.css";

interface ControlProps {
  id: string;
  "aria-invalid": boolean;
  "aria-describedby": string;
}

interface Props {
  label?: string | undefined;
  error?: string | undefined;
  /**
   * Follows `error` by default. Passed by itself, it marks the field without a message.
   */
  isWrong?: boolean;
  children: (control: ControlProps) => ReactNode;
}

export function Field({ label, error, isWrong = Boolean(error), children }: Props) {
  const id = useId();
  const errorId = `${id}-error`;
  const control = { id, "aria-invalid": isWrong, "aria-describedby": errorId };
  return (
    <div className={styles.field}>
      {label && <label htmlFor={id}>{label}</label>}
      <div className={styles.box} data-wrong={isWrong} onClick={focusControl}>
        {children(control)}
      </div>
      <p id={errorId} className={styles.error} aria-live="polite">
        {error}
      </p>
    </div>
  );
}

function focusControl({ target, currentTarget: box }: MouseEvent) {
  // A tap on a child, such as a button, bubbles up to here with another target and must not move
  // the focus.
  if (target === box) box.querySelector<HTMLElement>("input, textarea")?.focus();
}

interface FootProps {
  /** In characters as a reader counts them. */
  length: number;
  /**
   * Still allowed itself: 20/20 is fine, 21/20 is marked as wrong.
   */
  longest: number;
  children?: ReactNode;
}

export const FieldFoot = ({ length, longest, children }: FootProps) => (
  <div className={styles.foot}>
    {children}
    <small data-wrong={length > longest}>
      {length}/{longest}
    </small>
  </div>
);
