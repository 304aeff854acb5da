/*
 * Offers a fixed grid of emoji that are added to the end of the chat's text, with buttons to
 * delete and to send. It changes the controller's text directly, so the composer's field follows.
 */
import { Icon } from "../../../ui/Icon";
import { countCharacters } from "../../../ui/format/countCharacters";
import { firstCharacters } from "../../../ui/format/firstCharacters";
import type { DmChatController } from "./DmChatController";
import styles from "./DmEmojiPanel.module.css";

/**
 * Spreading a string goes by code points, so surrogate pairs stay whole. An emoji is also its
 * button's key and must not occur twice.
 */
const EMOJI = [
  ..."😀😅😊😌😚😜😎🙄",
  ..."😂🤣😍😘😋🤔😐😮",
  ..."😭😴😡🤗🥰🤩😇😏",
  ..."😳🤭😬😱🤪😆😄😉",
];

export function DmEmojiPanel({ chat }: { chat: DmChatController }) {
  // Counts characters, not code units: "a😀" has a length of 3 but two characters, so "a" remains.
  const deleteLast = () => chat.setText(firstCharacters(chat.text, countCharacters(chat.text) - 1));

  return (
    <div className={styles.panel}>
      <div className={styles.grid}>
        {EMOJI.map((emoji) => (
          <button key={emoji} type="button" onClick={() => chat.setText(chat.text + emoji)}>
            {emoji}
          </button>
        ))}
      </div>
      <div className={styles.actions}>
        <button type="button" aria-label="删除" onClick={deleteLast}>
          <Icon name="backspace" />
        </button>
        <button type="button" className={styles.send} onClick={() => void chat.sendText()}>
          发送
        </button>
      </div>
    </div>
  );
}
