/*
 * Shows a native select inside a `Field`, whose id and error attributes it spreads on the element.
 * The parent keeps the chosen value.
 */
import { Icon } from "../Icon";
import { Field } from "./Field";
import styles from "./SelectField.module.css";

interface Props {
  label: string;
  hint?: string;
  error?: string | undefined;
  /**
   * Each text is also the value and the React key, so none may occur twice.
   */
  options: readonly string[];
  value: string | undefined;
  onChange: (value: string) => void;
}

/**
 * An undefined `value` becomes "", which selects the hidden option and so shows `hint`. The list
 * doesn't offer that option, so a choice can't be undone there.
 */
export const SelectField = ({ label, hint, error, options, value = "", onChange }: Props) => (
  <Field label={label} error={error}>
    {(control) => (
      <>
        <select
          {...control}
          className={styles.select}
          value={value}
          onChange={({ target }) => onChange(target.value)}
        >
          <option value="" hidden>
            {hint}
          </option>
          {options.map((option) => (
            <option key={option}>{option}</option>
          ))}
        </select>
        <span className={styles.sign}>
          <Icon name="chevronRight" size={18} />
        </span>
      </>
    )}
  </Field>
);
