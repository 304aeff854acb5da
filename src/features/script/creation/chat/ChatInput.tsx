import { observer } from "mobx-react-lite";
import { useRef } from "react";
import { session } from "../../../../api/Session";
import { keepPageStill } from "../../../../platform/keepPageStill";
import { TextArea } from "../../../../ui/form/TextArea";
import { Icon, type IconName } from "../../../../ui/Icon";
import { Spinner } from "../../../../ui/Spinner";
import { MODES, type ScriptCreationMode } from "../assistantTexts";
import type { ScriptCreationController, Studio } from "../ScriptCreationController";
import styles from "./ChatInput.module.css";

const ICONS: Record<ScriptCreationMode, IconName> = {
  overview: "article",
  detail: "film",
  edit: "write",
};

interface Props {
  creation: ScriptCreationController;
  studio: Studio;
}

export const ChatInput = observer(({ creation, studio }: Props) => {
  const input = useRef<HTMLTextAreaElement>(null);
  const { currentMode, text, canSend } = creation;

  async function send() {
    if (!canSend || !session.requireLogin()) return;
    await creation.send();
    input.current?.focus();
  }

  return (
    <footer className={styles.footer}>
      <div className={styles.modes} role="radiogroup" aria-label="创作方式">
        {MODES.map(({ mode, label }) => (
          <button
            key={mode}
            type="button"
            role="radio"
            aria-checked={mode === currentMode}
            // Keeps the focus in the input, so that the phone's keyboard stays open.
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => creation.switchScriptMode(mode)}
          >
            <Icon name={ICONS[mode]} size={16} />
            {label}
          </button>
        ))}
      </div>
      <div className={styles.box} onClick={() => input.current!.focus()}>
        <TextArea
          ref={input}
          aria-label="消息"
          placeholder={MODES.find(({ mode }) => mode === currentMode)!.hint}
          value={text}
          onText={(typed) => creation.setText(typed)}
          onFocus={({ currentTarget }) => keepPageStill(currentTarget)}
        />
        <button
          type="button"
          aria-label="发送"
          disabled={!canSend}
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => void send()}
        >
          {studio.assistant.isWriting ? (
            <Spinner size={20} label="正在生成" />
          ) : (
            <Icon name="back" size={22} />
          )}
        </button>
      </div>
    </footer>
  );
});
