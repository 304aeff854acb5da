import type { ComponentProps, ReactNode } from "react";
import { Field } from "./Field";
import styles from "./TextField.module.css";
import { TextInput } from "./TextInput";

interface Props extends Omit<ComponentProps<typeof TextInput>, "placeholder"> {
  label?: string;
  /** Shown while the field is empty. Without a label it is the field's name. */
  hint?: string;
  error?: string | undefined;
  /** Buttons at the field's end. */
  children?: ReactNode;
}

/** One line to write in. */
export function TextField({ label, hint, error, children, ...input }: Props) {
  return (
    <Field label={label} error={error}>
      {(control) => (
        <>
          <TextInput
            {...control}
            aria-label={label ? undefined : hint}
            {...input}
            className={`${styles.input} ${input.className ?? ""}`}
            placeholder={hint}
          />
          {/* A tap on a button leaves the focus, and so the keyboard, where it is. */}
          <span onMouseDown={(event) => event.preventDefault()}>{children}</span>
        </>
      )}
    </Field>
  );
}
