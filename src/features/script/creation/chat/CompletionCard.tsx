import { summaryOf } from "../../../../api/scripts/projects";
import type { ScriptWork } from "../../../../scripts/ScriptWork";
import { CustomSnackBar } from "../../../../ui/CustomSnackBar";
import { Icon } from "../../../../ui/Icon";
import { missingForProduction } from "../../missingForProduction";
import { openPostProduction } from "../openPostProduction";
import { type ScriptCreationController, SCRIPT } from "../ScriptCreationController";
import styles from "./CompletionCard.module.css";

interface Props {
  title: string;
  creation: ScriptCreationController;
}

/** A new outline may have removed the scenes while this card stays in the chat. */
function produce(work: ScriptWork): void {
  if (missingForProduction(summaryOf(work.script)))
    CustomSnackBar.showCenterToast("剧本尚未完全生成，请完成所有场景生成后再进行后期制作");
  else void openPostProduction(work);
}

export const CompletionCard = ({ title, creation }: Props) => (
  <div className={styles.card}>
    <span className={styles.icon}>
      <Icon name="article" />
    </span>
    <p>
      剧本已创建完成
      <strong>{title}</strong>
    </p>
    <button type="button" onClick={() => creation.showTab(SCRIPT)}>
      <Icon name="eye" size={18} />
      预览剧本
    </button>
    <button
      type="button"
      className={styles.main}
      onClick={() => creation.studio && produce(creation.studio.work)}
    >
      <Icon name="film" size={18} />
      后期制作
    </button>
  </div>
);
