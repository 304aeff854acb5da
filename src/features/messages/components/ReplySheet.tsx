/*
 * Opens a bottom sheet for typing a reply to one notice. The text and the sending state live in a
 * ReplyDraft made for that notice; the form hands typing and submitting to it and follows its
 * state as a mobx observer. The sheet closes once send reports success and stays open otherwise.
 */
import { observer } from "mobx-react-lite";
import type { FormEvent } from "react";
import type { MessageApiRecord } from "../../../api/MessageApiRecord";
import { usePage, usePageController } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { useKeyboardHeight } from "../../../platform/useKeyboardHeight";
import { BottomSheet } from "../../../ui/BottomSheet";
import { TextInput } from "../../../ui/form/TextInput";
import { ReplyDraft } from "../ReplyDraft";
import styles from "./ReplySheet.module.css";

export const ReplySheet = {
  show: (notice: MessageApiRecord): void => void pages.openOverlay(<ReplyView notice={notice} />),
};

const ReplyView = observer(({ notice }: { notice: MessageApiRecord }) => {
  const page = usePage();
  const draft = usePageController(() => new ReplyDraft(notice));
  const keyboardHeight = useKeyboardHeight();
  const hint = `回复 @${notice.userName || "用户"}`;

  async function submit(event: FormEvent) {
    // Otherwise the browser would submit the form itself and load a new page.
    event.preventDefault();
    // Removes this sheet's own page, not simply the top one, since another page may have opened
    // during the wait.
    if (await draft.send()) pages.remove(page);
  }

  return (
    <BottomSheet label="回复评论">
      <form
        className={styles.sheet}
        style={keyboardHeight ? { paddingBottom: keyboardHeight + 12 } : undefined}
        onSubmit={(event) => void submit(event)}
      >
        <TextInput
          autoFocus
          aria-label={hint}
          placeholder={hint}
          enterKeyHint="send"
          value={draft.text}
          readOnly={draft.isSending}
          onText={(text) => draft.setText(text)}
        />
        <button type="submit" disabled={draft.isSending || !draft.text.trim()}>
          {draft.isSending ? "发送中" : "发送"}
        </button>
      </form>
    </BottomSheet>
  );
});
