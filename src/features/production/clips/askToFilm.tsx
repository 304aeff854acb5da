import { pages } from "../../../kernel/PageStack";
import { QuestionDialog } from "../../../ui/QuestionDialog";
import styles from "./askToFilm.module.css";

/** Shows what a clip will be made from, and tells whether the person wants it. */
export async function askToFilm(description: string): Promise<boolean> {
  const answer = await pages.openOverlay(
    <QuestionDialog title="生成提示词" cancelLabel="关闭" confirmLabel="生成视频" answer>
      <pre className={styles.description}>{description}</pre>
    </QuestionDialog>,
  );
  return answer === true;
}
