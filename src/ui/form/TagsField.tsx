/*
 * Edits a list of tags with an input for the next one and a button to remove each. The parent
 * keeps both the list and the typed text, so `onAdd` passes nothing: the parent takes the tag from
 * `typed` and has to clear it.
 */
import type { FormEvent } from "react";
import { Icon } from "../Icon";
import styles from "./TagsField.module.css";
import { TextField } from "./TextField";

interface Props {
  /**
   * Serve as React keys, so they must be distinct.
   */
  tags: readonly string[];
  typed: string;
  limit?: number;
  onText: (text: string) => void;
  onAdd: () => void;
  onRemove: (tag: string) => void;
}

export function TagsField({ tags, typed, limit, onText, onAdd, onRemove }: Props) {
  function add(event: FormEvent) {
    // Without this, the browser would submit the form itself and load a page. Blank text doesn't
    // get here, since a disabled submit button also blocks Enter.
    event.preventDefault();
    onAdd();
  }

  return (
    <form onSubmit={add}>
      <TextField
        label="标签（可选）"
        hint="输入标签后按回车添加"
        enterKeyHint="done"
        autoComplete="off"
        limit={limit}
        value={typed}
        onText={onText}
      >
        <button type="submit" className={styles.add} aria-label="添加标签" disabled={!typed.trim()}>
          <Icon name="add" size={20} />
        </button>
      </TextField>
      {tags.length > 0 && (
        <ul className={styles.tags}>
          {tags.map((tag) => (
            <li key={tag}>
              <span>{tag}</span>
              <button type="button" aria-label={`删除标签${tag}`} onClick={() => onRemove(tag)}>
                <Icon name="close" size={14} />
              </button>
            </li>
          ))}
        </ul>
      )}
    </form>
  );
}
