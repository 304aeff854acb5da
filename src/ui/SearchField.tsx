/*
 * A search box with an icon and a button that empties it. The text belongs to the caller: typing
 * and clearing both go out through `onChange`, and the new text comes back as `value`.
 */
import { type RefObject, useRef } from "react";
import { TextInput } from "./form/TextInput";
import { Icon } from "./Icon";
import styles from "./SearchField.module.css";

interface Props {
  label: string;
  value: string;
  onChange: (text: string) => void;
  longest?: number;
  /**
   * Doesn't call `onChange` for the letters of an unfinished Chinese word. For fields that search on each
   * change.
   */
  waitsForWords?: boolean;
  input?: RefObject<HTMLInputElement | null>;
}

/**
 * The rest, `value` and `waitsForWords`, goes to `TextInput` unchanged.
 */
export function SearchField({ label, onChange, longest, input, ...text }: Props) {
  const own = useRef<HTMLInputElement>(null);
  // The caller's ref takes the place of the field's own, so `clear` can focus the input in either
  // case.
  const field = input ?? own;

  function clear() {
    onChange("");
    // The tap moved the focus to a button that disappears once the text is empty.
    field.current!.focus();
  }

  return (
    <label className={styles.field}>
      <Icon name="search" size={18} />
      <TextInput
        {...text}
        ref={field}
        type="search"
        enterKeyHint="search"
        autoComplete="off"
        limit={longest}
        placeholder={label}
        aria-label={label}
        onText={onChange}
      />
      {text.value.trim() && (
        <button type="button" className={styles.clear} aria-label="清空" onClick={clear}>
          <Icon name="clear" size={16} />
        </button>
      )}
    </label>
  );
}
