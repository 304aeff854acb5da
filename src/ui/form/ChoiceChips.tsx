/*
 * Shows options as a group of radio buttons. The parent keeps the choice: a tap only reports a
 * value through `onChange`, and the chip is checked once that value comes back in `value`.
 */
import { type ReactNode, useId } from "react";
import styles from "./ChoiceChips.module.css";

interface Props<Value> {
  /** The name of the choice for screen readers. */
  label: string;
  options: readonly { value: Value; label: ReactNode }[];
  value: Value | undefined;
  onChange: (value: Value) => void;
}

export function ChoiceChips<Value extends string | number>(props: Props<Value>) {
  // Radio buttons with the same name exclude each other, so two groups must not share one.
  const name = useId();
  return (
    <div className={styles.chips} role="radiogroup" aria-label={props.label}>
      {props.options.map(({ value, label }) => (
        <label key={value} className={styles.chip}>
          <input
            type="radio"
            name={name}
            checked={value === props.value}
            onChange={() => props.onChange(value)}
          />
          {label}
        </label>
      ))}
    </div>
  );
}
