import type { FormEvent, ReactNode } from "react";
import { S } from "../i18n/S";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import { tapGuard } from "../kernel/TapGuard";
import { Dialog } from "./Dialog";
import styles from "./QuestionDialog.module.css";

export interface Question {
  picture?: string;
  title: string;
  text?: string;
  cancelLabel?: string;
  confirmLabel?: string;
  dismissible?: boolean;
}

interface Props extends Question {
  /** The dialog's result when the user confirms. */
  answer: unknown;
  /** The dialog's result for the cancel button. By default, the same as when it is closed without an answer. */
  refusal?: unknown;
  /** Called by the cancel button instead of closing the dialog. */
  onCancel?: () => void;
  children?: ReactNode;
}

/** With an empty `cancelLabel`, only the confirm button shows. */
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

  /**
   * Ignores a tap that comes too soon to be an answer, such as the second tap on the button that opened the
   * dialog.
   */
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
