import type { FormEvent, ReactNode } from "react";
import { S } from "../i18n/S";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import { tapGuard } from "../kernel/TapGuard";
import { Dialog } from "./Dialog";
import styles from "./QuestionDialog.module.css";

export interface Question {
  /** The address of a drawing above the title. */
  picture?: string;
  title: string;
  text?: string;
  cancelLabel?: string;
  confirmLabel?: string;
  /** Whether a tap outside counts as "cancel". */
  dismissible?: boolean;
}

interface Props extends Question {
  /** What the dialog closes with when the person confirms. */
  answer: unknown;
  /** What it closes with on the other button, where that means more than changing one's mind. */
  refusal?: unknown;
  /** In place of closing the dialog, for one that holds long texts. */
  onCancel?: () => void;
  children?: ReactNode;
}

/** A question over two answers side by side. An empty cancel label leaves only the other. */
export function QuestionDialog(props: Props) {
  const {
    picture,
    title,
    text,
    cancelLabel = S.cancel,
    confirmLabel = S.confirm,
    dismissible,
    onCancel = () => close(props.refusal),
  } = props;
  const page = usePage();

  /** Nobody answers what they haven't read, such as by the second tap on the button that asks. */
  function close(answer: unknown) {
    if (!tapGuard.isHasty) pages.remove(page, answer);
  }

  function confirm(event: FormEvent) {
    event.preventDefault();
    close(props.answer);
  }

  return (
    <Dialog label={title} dismissible={dismissible}>
      <form className={styles.question} onSubmit={confirm}>
        <div className={styles.content}>
          {picture && <img src={picture} alt="" />}
          <h1>{title}</h1>
          {text && <p>{text}</p>}
          {props.children}
        </div>
        <div className={styles.answers}>
          {cancelLabel && (
            <button type="button" onClick={onCancel}>
              {cancelLabel}
            </button>
          )}
          <button type="submit">{confirmLabel}</button>
        </div>
      </form>
    </Dialog>
  );
}
