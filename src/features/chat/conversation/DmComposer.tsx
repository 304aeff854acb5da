/*
 * The lower edge of a chat: a text field, a button for emoji, and one that sends or offers more.
 * The text lives in the chat controller, so the field, the emoji panel and a restored draft share
 * it. Below the bar lies a space of changing height that holds the emoji panel or the picture
 * buttons. Keyboard and panels take turns there, which is why toggling, focus and blur go
 * together.
 */
import { observer } from "mobx-react-lite";
import { type KeyboardEvent, type MouseEvent, useLayoutEffect, useRef } from "react";
import { isSendKey } from "../../../platform/composition";
import { keepPageStill } from "../../../platform/keepPageStill";
import { pickLargeImages, takeLargePhoto } from "../../../posts/publish/pickMedia";
import { TextArea } from "../../../ui/form/TextArea";
import { Icon } from "../../../ui/Icon";
import type { DmChatController } from "./DmChatController";
import styles from "./DmComposer.module.css";
import { DmEmojiPanel } from "./DmEmojiPanel";
import { type Panel, useLowerSpace } from "./useLowerSpace";

const MOST_PICTURES = 9;

export const DmComposer = observer(({ chat }: { chat: DmChatController }) => {
  const input = useRef<HTMLTextAreaElement>(null);
  const { panel, show, awaitKeyboard, height } = useLowerSpace();
  // Spaces alone don't count as text, so the button for more stays in place of the one for
  // sending.
  const canSend = chat.text.trim() !== "";

  // Scrolls to the end, where the panel adds emoji.
  useLayoutEffect(() => {
    const field = input.current!;
    // A focused field is left alone, since the user may be editing in the middle of a long text.
    if (document.activeElement !== field) field.scrollTop = field.scrollHeight;
  }, [chat.text]);

  function toggle(next: Panel) {
    // On the emoji panel the button stands for the keyboard. Focusing the field is enough, as its
    // focus handler deals with the lower space.
    if (panel === next && next === "emoji") return input.current!.focus();
    input.current!.blur();
    // Pressing the button of the open "more" panel again closes it, while another panel simply
    // takes its place.
    show(panel === next ? undefined : next);
  }

  function pressKey(event: KeyboardEvent) {
    if (!isSendKey(event.nativeEvent)) return;
    // Keeps the key from also adding a line break to the field.
    event.preventDefault();
    void chat.sendText();
  }

  function sendPictures(pick: () => Promise<readonly File[]>) {
    // Closes the panel first, so it isn't open when the user comes back from choosing.
    show(undefined);
    void chat.sendPictures(pick);
  }

  return (
    <footer className={styles.composer} data-open={height > 0}>
      <div className={styles.bar} onMouseDown={keepKeyboard}>
        <TextArea
          ref={input}
          aria-label="消息"
          placeholder="发消息..."
          enterKeyHint="send"
          value={chat.text}
          onText={(text) => chat.setText(text)}
          onFocus={(event) => {
            awaitKeyboard();
            keepPageStill(event.currentTarget);
          }}
          onKeyDown={pressKey}
        />
        <button
          type="button"
          aria-label={panel === "emoji" ? "键盘" : "表情"}
          onClick={() => toggle("emoji")}
        >
          <Icon name={panel === "emoji" ? "keyboard" : "smile"} size={26} />
        </button>
        {canSend ? (
          <button type="button" className={styles.send} onClick={() => void chat.sendText()}>
            发送
          </button>
        ) : (
          <button key="more" type="button" aria-label="更多" onClick={() => toggle("more")}>
            <Icon name="addCircle" size={26} />
          </button>
        )}
      </div>
      <div className={styles.lower} style={{ height }}>
        {panel === "emoji" && <DmEmojiPanel chat={chat} />}
        {panel === "more" && (
          <div className={styles.more}>
            <button
              type="button"
              onClick={() => sendPictures(() => pickLargeImages(MOST_PICTURES))}
            >
              <Icon name="picture" size={28} />
              照片
            </button>
            <button type="button" onClick={() => sendPictures(takeLargePhoto)}>
              <Icon name="camera" size={28} />
              相机
            </button>
          </div>
        )}
      </div>
    </footer>
  );
});

function keepKeyboard(event: MouseEvent) {
  // A press on a button would take the focus from the field and so close the keyboard. The field
  // itself is exempt, or a press could no longer place the cursor in it.
  if (!(event.target instanceof HTMLTextAreaElement)) event.preventDefault();
}
