import { observer } from "mobx-react-lite";
import { useRef } from "react";
import { session } from "../../../../api/Session";
import type { ScriptModel } from "../../../../api/scripts/ScriptModel";
import { keepPageStill } from "../../../../platform/keepPageStill";
import {
  type Belongings,
  describeLosses,
  lossesBetween,
  namesOf,
} from "../../../../scripts/losses";
import { confirm } from "../../../../ui/confirm";
import { TextArea } from "../../../../ui/form/TextArea";
import { Icon, type IconName } from "../../../../ui/Icon";
import { Spinner } from "../../../../ui/Spinner";
import { withoutStory } from "../applyReply";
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

/** What is asked of the assistant, and in which way. */
export const ChatInput = observer(({ creation, studio }: Props) => {
  const input = useRef<HTMLTextAreaElement>(null);
  const { currentMode, text, canSend } = creation;

  async function send() {
    if (!canSend || !session.requireLogin()) return;
    if (!creation.wouldReplaceStory) creation.send();
    else {
      const losses = lossesOfNewOutline(studio.work.script);
      if (await confirmNewOutline(losses)) creation.send(new Set(namesOf(losses)));
    }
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
            // The keyboard stays open.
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

const lossesOfNewOutline = (script: ScriptModel) => lossesBetween(script, withoutStory(script));

const confirmNewOutline = (losses: Belongings) =>
  confirm({
    title: "重新生成大纲？",
    text: [
      "新的大纲会替换现有的角色、分集和场景。",
      ...(losses.size > 0 ? [`会失去 ${describeLosses(losses)}。`] : []),
      "只想改动一部分，请用“修改剧本”。",
    ].join("\n"),
    confirmLabel: "重新生成",
  });
