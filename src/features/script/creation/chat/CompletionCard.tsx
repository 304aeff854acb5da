import { Icon } from "../../../../ui/Icon";
import { openPostProduction } from "../openPostProduction";
import { type ScriptCreationController, SCRIPT } from "../ScriptCreationController";
import styles from "./CompletionCard.module.css";

interface Props {
  title: string;
  creation: ScriptCreationController;
}

/** Where to go with a script that is written. */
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
      onClick={() => creation.studio && void openPostProduction(creation.studio.work)}
    >
      <Icon name="film" size={18} />
      后期制作
    </button>
  </div>
);
