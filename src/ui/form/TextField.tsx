import type { ComponentProps, ReactNode } from "react";
import { Field } from "./Field";
import styles from "./TextField.module.css";
import { TextInput } from "./TextInput";

interface Props extends Omit<ComponentProps<typeof TextInput>, "placeholder"> {
  label?: string;
  /** The placeholder. Without a `label`, also the name for screen readers. */
  hint?: string;
  error?: string | undefined;
  /** Buttons at the field's end. */
  children?: ReactNode;
}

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
          {/* A tap on a button must not take the focus, since that would close the keyboard. */}
          <span onMouseDown={(event) => event.preventDefault()}>{children}</span>
        </>
      )}
    </Field>
  );
}
