import { useState } from "react";
import { pages } from "../kernel/PageStack";
import styles from "./InputDialog.module.css";
import { QuestionDialog } from "./QuestionDialog";

interface Props {
  title: string;
  hint: string;
}

/** Asks for one line of text. */
export const InputDialog = {
  /** Resolves with the text exactly as typed, be it empty, or with nothing if the person cancels. */
  show: (props: Props): Promise<string | undefined> => pages.openOverlay(<InputView {...props} />),
};

function InputView({ title, hint }: Props) {
  const [text, setText] = useState("");
  return (
    <QuestionDialog title={title} answer={text}>
      <input
        className={styles.field}
        aria-label={title}
        placeholder={hint}
        value={text}
        onChange={(event) => setText(event.target.value)}
      />
    </QuestionDialog>
  );
}
