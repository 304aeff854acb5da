import type { ComponentProps, ReactNode } from "react";
import { countCharacters } from "../format/countCharacters";
import { Field, FieldFoot } from "./Field";
import { TextArea } from "./TextArea";
import styles from "./TextBox.module.css";

interface Props extends ComponentProps<typeof TextArea> {
  label?: string;
  /** Shown while the box is empty. Without a label it is the box's name. */
  hint: string;
  error?: string | undefined;
  /** In characters as a reader counts them. More can be typed, but shows in red; beyond a `limit` nothing can. */
  longest?: number | undefined;
  /** As many lines show from the start, and beyond `mostLines` the text scrolls. */
  lines?: number;
  mostLines?: number;
  /** Buttons for what else belongs to the text, beside its count. */
  children?: ReactNode;
}

/** Room for several lines, which grows with them and counts their characters. */
export function TextBox(props: Props) {
  const { label, hint, error, children, longest = props.limit ?? Infinity, ...rest } = props;
  const { lines = 1, mostLines = Math.max(lines, 8), ...textarea } = rest;
  const length = countCharacters(textarea.value);
  return (
    <Field label={label} error={error} isWrong={Boolean(error) || length > longest}>
      {(control) => (
        <>
          <TextArea
            {...control}
            aria-label={label ? undefined : hint.replace("...", "")}
            {...textarea}
            className={styles.text}
            style={{ minHeight: `${lines * 1.5}em`, maxHeight: `${mostLines * 1.5}em` }}
            rows={lines}
            placeholder={hint}
          />
          {longest < Infinity && (
            <FieldFoot length={length} longest={longest}>
              {children}
            </FieldFoot>
          )}
        </>
      )}
    </Field>
  );
}
