import type { ComponentProps, ReactNode } from "react";
import { countCharacters } from "../format/countCharacters";
import { Field, FieldFoot } from "./Field";
import { TextArea } from "./TextArea";
import styles from "./TextBox.module.css";

interface Props extends ComponentProps<typeof TextArea> {
  label?: string;
  /** The placeholder. Without a `label`, also the name for screen readers. */
  hint: string;
  error?: string | undefined;
  /**
   * The number of characters allowed, as a reader counts them. Longer texts can be typed, whereas `limit`
   * stops the typing.
   */
  longest?: number | undefined;
  /** The number of lines that show even if the text is shorter. Beyond `mostLines`, the text scrolls. */
  lines?: number;
  mostLines?: number;
  children?: ReactNode;
}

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
