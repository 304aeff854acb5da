import { type RefObject, useRef } from "react";
import { Icon } from "./Icon";
import styles from "./SearchField.module.css";

interface Props {
  /** What can be searched for. */
  label: string;
  value: string;
  onChange: (text: string) => void;
  /** As many characters as it takes. */
  longest?: number;
  input?: RefObject<HTMLInputElement | null>;
}

export function SearchField({ label, value, onChange, longest, input }: Props) {
  const own = useRef<HTMLInputElement>(null);
  const field = input ?? own;

  function clear() {
    onChange("");
    field.current!.focus();
  }

  return (
    <label className={styles.field}>
      <Icon name="search" size={18} />
      <input
        ref={field}
        type="search"
        enterKeyHint="search"
        autoComplete="off"
        maxLength={longest}
        placeholder={label}
        aria-label={label}
        value={value}
        onChange={({ target }) => onChange(target.value)}
      />
      {value.trim() && (
        <button type="button" className={styles.clear} aria-label="清空" onClick={clear}>
          <Icon name="clear" size={16} />
        </button>
      )}
    </label>
  );
}
