import { useEffect, useRef, useState } from "react";
import { pages } from "../kernel/PageStack";
import { TextField } from "./form/TextField";
import { QuestionDialog } from "./QuestionDialog";

interface Props {
  title: string;
  hint: string;
  /** What it asks for, in some more words. */
  text?: string;
  /** What is there to begin with. */
  value?: string;
  confirmLabel?: string;
  /** In characters. */
  longest?: number;
}

/** Asks for one line of text. */
export const InputDialog = {
  /** Resolves with the text exactly as typed, be it empty, or with nothing if the person cancels. */
  show: (props: Props): Promise<string | undefined> => pages.openOverlay(<InputView {...props} />),
};

function InputView({ title, hint, text, value = "", confirmLabel, longest }: Props) {
  const [answer, setAnswer] = useState(value);
  const field = useRef<HTMLInputElement>(null);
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
