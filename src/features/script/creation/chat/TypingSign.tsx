import { observer } from "mobx-react-lite";
import assistantPicture from "../../../../ui/assets/ai-avatar.svg";
import type { ScriptAssistant } from "../ScriptAssistant";
import styles from "./TypingSign.module.css";

export const TypingSign = observer(({ assistant }: { assistant: ScriptAssistant }) => {
  const task = assistant.tasks.underWay.at(-1);
  if (!task || assistant.work.gate.isAsking) return null;
  const { text, batch } = task;
  return (
    <div className={styles.row} role="status">
      <img src={assistantPicture} alt="" />
      <div className={styles.bubble}>
        <p>
          {text}
          <span className={styles.dots} aria-hidden>
            <i />
            <i />
            <i />
          </span>
        </p>
        {batch && (
          <p className={styles.batch}>
            <progress value={batch.done} max={batch.total} />
            {batch.done}/{batch.total}
          </p>
        )}
        <small>
          可以先离开这一页，写好后会告诉你。
          <br />
          关掉应用后，再打开剧本就能接着写。
        </small>
      </div>
    </div>
  );
});
