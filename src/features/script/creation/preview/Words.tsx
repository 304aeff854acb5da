import { observer } from "mobx-react-lite";
import type { ScriptEditor } from "../ScriptEditor";
import type { ScriptPart } from "../../../../scripts/changePart";
import { TextArea } from "../../../../ui/form/TextArea";
import styles from "./Words.module.css";

type TextField<Part> = {
  [Field in keyof Part]: Part[Field] extends string ? Field : never;
}[keyof Part] &
  string;

interface Props<Part extends ScriptPart> {
  editor: ScriptEditor;
  part: Part;
  field: TextField<Part>;
  /** What the text is. Shown in its place while it is empty. */
  hint: string;
  /** What is read where the text is empty; without it, nothing is shown then. */
  otherwise?: string;
  /** Instead of the text itself, while it is only read. */
  shown?: string;
  className?: string | undefined;
  isLong?: boolean;
}

/** Words of the script, which can be written on where they stand. */
export const Words = observer(<Part extends ScriptPart>(props: Props<Part>) => {
  const { editor, part, field, hint, otherwise = "", className = "", isLong = false } = props;
  const text = part[field] as string;
  if (!editor.isEditing) {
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
