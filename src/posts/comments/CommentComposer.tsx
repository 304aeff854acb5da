/*
 * Draws the bar where a person writes a comment or a reply, and hands what is typed to the
 * thread's draft. The draft owns the text, the answered comment and the progress of the sending;
 * the component itself only remembers whether the input is being written in. Focus steers the
 * layout: focusing the input brings up the send button and the emoji, and leaving the whole form
 * brings back the `children`, unless a comment is still being sent.
 */
import { observer } from "mobx-react-lite";
import {
  type FocusEvent,
  type FormEvent,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  useEffect,
  useRef,
  useState,
} from "react";
import { usePageController } from "../../kernel/PageContext";
import { endComposition, isSendKey } from "../../platform/composition";
import { keepPageStill } from "../../platform/keepPageStill";
import { useKeyboardHeight } from "../../platform/useKeyboardHeight";
import { TextArea } from "../../ui/form/TextArea";
import { Icon } from "../../ui/Icon";
import { Spinner } from "../../ui/Spinner";
import styles from "./CommentComposer.module.css";
import type { CommentThreadController } from "./CommentThreadController";

interface Props {
  thread: CommentThreadController;
  /** Buttons beside the input, hidden while the person writes or sends a comment. */
  children?: ReactNode;
}

/** Lets the page close without a question, since the draft is kept for the next visit. */
const KEPT = { isKept: true };
/**
 * Each emoji is also the React key of its button, so none may stand here twice.
 */
const EMOJI = ["😂", "😍", "😭", "😊", "😘", "😎", "😱", "😅"];

export const CommentComposer = observer(({ thread, children }: Props) => {
  usePageController(() => KEPT);
  const { draft } = thread;
  const input = useRef<HTMLTextAreaElement>(null);
  const [isWriting, setWriting] = useState(false);
  const keyboardHeight = useKeyboardHeight();
  // Falls back to a general word if the author's name is empty, so that the value is truthy
  // whenever a comment is being answered. The reply line and the placeholder both rely on that.
  const answeredName = draft.answered && (draft.answered.author.name || "用户");

  // `draft.write()` and `draft.answer()` send this signal once the person is signed in, which is
  // how a tap on a comment elsewhere moves the focus here. What `listen` returns is the cleanup of
  // the effect.
  useEffect(() => draft.writing.listen(() => input.current?.focus()), [draft]);

  // Without `preventDefault` the browser would submit the form itself and leave the page. The
  // focus is given up only after a success, whichever control of the form has it; after a failure
  // it stays for another try.
  async function submit(event?: FormEvent) {
    event?.preventDefault();
    if (await draft.submit()) input.current?.form?.querySelector<HTMLElement>(":focus")?.blur();
  }

  // Other keys pass through untouched. For the send key, the default action is stopped so that it
  // adds no line break to the text.
  function pressKey(event: KeyboardEvent) {
    if (!isSendKey(event.nativeEvent)) return;
    event.preventDefault();
    void submit();
  }

  // React lets blur events bubble, so this also runs when the focus moves between controls of the
  // bar, which doesn't count as leaving. If nothing takes the focus, `relatedTarget` is null,
  // `contains` gives false and the writing ends.
  function follow({ currentTarget, relatedTarget }: FocusEvent) {
    if (currentTarget.contains(relatedTarget)) return;
    setWriting(false);
    // A reply with text keeps its addressee for later; one with nothing but spaces loses it.
    if (!draft.text.trim()) draft.stopAnswering();
  }

  function stopAnswering() {
    draft.stopAnswering();
    // The pressed button disappears, and may have had the focus.
    if (isWriting) input.current!.focus();
  }

  /** Inserts an emoji as if it was typed, after the word that is being composed. */
  function insert(emoji: string) {
    endComposition();
    // `execCommand` edits whatever has the focus, so the input must have it first. The edit fires
    // an input event, just as typing does.
    input.current!.focus();
    document.execCommand("insertText", false, emoji);
  }

  return (
    <form
      className={styles.bar}
      style={{ paddingBottom: isWriting && keyboardHeight ? keyboardHeight + 8 : undefined }}
      onSubmit={(event) => void submit(event)}
      onMouseDown={keepKeyboard}
      onBlur={follow}
    >
      {answeredName && (
        <p className={styles.answered}>
          <span>
            回复 {answeredName}：{draft.answered?.content}
          </span>
          <button type="button" aria-label="取消回复" onClick={stopAnswering}>
            <Icon name="clear" size={18} />
          </button>
        </p>
      )}
      {draft.isLost && (
        <p className={styles.lost} role="status">
          连接中断，恢复后会确认评论是否已发布
        </p>
      )}
      <div className={styles.line}>
        <label className={styles.field}>
          <TextArea
            ref={input}
            aria-label="评论"
            placeholder={answeredName ? `回复 ${answeredName}` : thread.words.hint}
            enterKeyHint="send"
            readOnly={thread.isGuest}
            value={draft.text}
            onText={(text) => draft.setText(text)}
            onClick={() => thread.ensureSignedIn()}
            onFocus={(event) => {
              // A read-only input can still be focused, so a guest's focus must not bring up the
              // send button and the emoji.
              setWriting(!thread.isGuest);
              keepPageStill(event.currentTarget);
            }}
            onKeyDown={pressKey}
          />
          {draft.excess > 0 && <em>-{draft.excess}</em>}
        </label>
        {isWriting || draft.isSending ? (
          <button type="submit" className={styles.send} aria-disabled={!draft.canSubmit}>
            {draft.isSending ? <Spinner size={16} label="发送中" /> : "发送"}
          </button>
        ) : (
          children
        )}
      </div>
      {isWriting && (
        <div className={styles.emoji}>
          {EMOJI.map((emoji) => (
            <button key={emoji} type="button" onClick={() => insert(emoji)}>
              {emoji}
            </button>
          ))}
        </div>
      )}
    </form>
  );
});

/** Keeps the focus in the input when the rest of the bar is tapped, so that the keyboard stays open. */
function keepKeyboard(event: MouseEvent) {
  // Preventing the default of a mouse press stops the focus from moving but not the click, so
  // buttons still work. The text area is left out because a press there has to place the caret.
  if (!(event.target instanceof HTMLTextAreaElement)) event.preventDefault();
}
