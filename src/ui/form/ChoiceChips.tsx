import { useId } from "react";
import styles from "./ChoiceChips.module.css";

interface Props<Value> {
  /** What is chosen here, for screen readers. */
  label: string;
  options: readonly { value: Value; label: string }[];
  /** None until the person chooses. */
  value: Value | undefined;
  onChange: (value: Value) => void;
}

/** One out of a few. */
export function ChoiceChips<Value extends string | number>(props: Props<Value>) {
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
