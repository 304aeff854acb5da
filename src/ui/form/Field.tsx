import { type MouseEvent, type ReactNode, useId } from "react";
import styles from "./Field.module.css";

/** What ties a control to the words around it. */
interface ControlProps {
  id: string;
  "aria-invalid": boolean;
  "aria-describedby": string;
}

interface Props {
  label?: string | undefined;
  /** What is wrong with the answer, for the person. */
  error?: string | undefined;
  /** Turns it red without a word, where what is wrong can be seen. */
  isWrong?: boolean;
  /** Builds what is inside the box: the control, and what belongs to it. */
  children: (control: ControlProps) => ReactNode;
}

/** The box around something to fill in, with its name above and its mistake below. */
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

/** The whole box takes taps for its control, but for the buttons in it. */
function focusControl({ target, currentTarget: box }: MouseEvent) {
  if (target === box) box.querySelector<HTMLElement>("input, textarea")?.focus();
}

interface FootProps {
  /** In characters, as a reader counts them. */
  length: number;
  longest: number;
  /** What else belongs to the text. */
  children?: ReactNode;
}

/** Below a text, inside its box: how much of the room is taken. */
export const FieldFoot = ({ length, longest, children }: FootProps) => (
  <div className={styles.foot}>
    {children}
    <small data-wrong={length > longest}>
      {length}/{longest}
    </small>
  </div>
);
