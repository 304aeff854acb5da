/*
 * Renders a one-line text field. `useFieldText` applies the text rules through the ref, and the
 * other props go straight to the `input`.
 */
import type { ComponentProps } from "react";
import type { TextRules } from "./FieldText";
import { useFieldText } from "./useFieldText";

type Props = TextRules & Omit<ComponentProps<"input">, keyof TextRules | "onChange" | "maxLength">;

export function TextInput({ ref, value, onText, limit, waitsForWords, ...input }: Props) {
  return <input {...input} ref={useFieldText({ value, onText, limit, waitsForWords }, ref)} />;
}
