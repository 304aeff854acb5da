/*
 * Asks for a text in an overlay. The view keeps the draft in its state and passes it to
 * `QuestionDialog` as the `answer`.
 */
import { useEffect, useRef, useState } from "react";
import { pages } from "../kernel/PageStack";
import { TextField } from "./form/TextField";
import { QuestionDialog } from "./QuestionDialog";

interface Props {
  title: string;
  hint: string;
  text?: string;
  value?: string;
  confirmLabel?: string;
  longest?: number;
}

export const InputDialog = {
  /** Gives the text, which may be empty, or undefined if the user cancels. */
  show: (props: Props): Promise<string | undefined> => pages.openOverlay(<InputView {...props} />),
};

function InputView({ title, hint, text, value = "", confirmLabel, longest }: Props) {
  const [answer, setAnswer] = useState(value);
  const field = useRef<HTMLInputElement>(null);
  // Selects the initial text once, so that typing replaces it. With a selection after each render,
  // every key would overwrite the one before.
  useEffect(() => field.current!.select(), []);

  return (
    <QuestionDialog title={title} text={text} confirmLabel={confirmLabel} answer={answer}>
      <TextField
        ref={field}
        aria-label={title}
        hint={hint}
        value={answer}
        limit={longest}
        onText={setAnswer}
      />
    </QuestionDialog>
  );
}
