/*
 * Renders one text field of a script part, as a span when reading and as an input when editing,
 * with each keystroke passed to the editor.
 */
import { observer } from "mobx-react-lite";
import type { ScriptEditor } from "../ScriptEditor";
import type { ScriptPart } from "../../../../scripts/changePart";
import { TextArea } from "../../../../ui/form/TextArea";
import styles from "./EditableText.module.css";

/**
 * Maps each key to itself if its value is a string and to never otherwise, so a numeric or list
 * field is rejected at compile time.
 */
type TextField<Part> = {
  [Field in keyof Part]: Part[Field] extends string ? Field : never;
}[keyof Part] &
  string;

interface Props<Part extends ScriptPart> {
  editor: ScriptEditor;
  part: Part;
  field: TextField<Part>;
  hint: string;
  otherwise?: string;
  shown?: string;
  className?: string | undefined;
  isLong?: boolean;
}

export const EditableText = observer(<Part extends ScriptPart>(props: Props<Part>) => {
  const { editor, part, field, hint, otherwise = "", className = "", isLong = false } = props;
  // The cast is needed because TypeScript cannot work out from the generic key that the value is a
  // string.
  const text = part[field] as string;
  if (!editor.isEditing) {
    // An empty shown text still wins over the field's own text, then gives way to the fallback;
    // with no fallback, nothing is rendered.
    const shown = (props.shown ?? text) || otherwise;
    return shown ? <span className={`${styles.words} ${className}`}>{shown}</span> : null;
  }

  return (
    <TextArea
      className={`${styles.words} ${className}`}
      aria-label={hint}
      placeholder={hint}
      isOneLine={!isLong}
      value={text}
      onText={(typed) => editor.change(part, field, typed)}
    />
  );
});
