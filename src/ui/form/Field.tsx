import { type MouseEvent, type ReactNode, useId } from "react";
import styles from "./Field.module.css";

/** The attributes that connect a control with its label and its error message. */
interface ControlProps {
  id: string;
  "aria-invalid": boolean;
  "aria-describedby": string;
}

interface Props {
  label?: string | undefined;
  /** The error message to show. */
  error?: string | undefined;
  /** Marks the field red without a message, when the user can see what is wrong. */
  isWrong?: boolean;
  /** Renders the control and its buttons inside the box. */
  children: (control: ControlProps) => ReactNode;
}

/** A box around a control, with its label above and its error message below. */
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

/** A tap anywhere in the box focuses the control, except on the buttons. */
function focusControl({ target, currentTarget: box }: MouseEvent) {
  if (target === box) box.querySelector<HTMLElement>("input, textarea")?.focus();
}

interface FootProps {
  /** In characters as a reader counts them. */
  length: number;
  longest: number;
  /** Buttons for the text. */
  children?: ReactNode;
}

/** Shows below a text how many of the allowed characters it has. */
export const FieldFoot = ({ length, longest, children }: FootProps) => (
  <div className={styles.foot}>
    {children}
    <small data-wrong={length > longest}>
      {length}/{longest}
    </small>
  </div>
);
