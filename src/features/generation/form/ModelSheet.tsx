/*
 * Lists the form's models in a bottom sheet and switches the form to the one tapped. List, loading
 * text and failure notice are read from the observed `FormController`, so models that arrive while
 * the sheet is open appear in it. The choice goes to the form through `selectModel`, and the sheet
 * hands nothing back to its opener.
 */
import { observer } from "mobx-react-lite";
import { session } from "../../../api/Session";
import type { GenerationModel } from "../../../generation/GenerationModel";
import { usePage } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { CachedImage } from "../../../media/CachedImage";
import { square } from "../../../media/ShownSize";
import { BottomSheet } from "../../../ui/BottomSheet";
import { confirm } from "../../../ui/confirm";
import { Icon } from "../../../ui/Icon";
import { LoadFailed } from "../../../ui/NoData";
import { SheetHeader } from "../../../ui/SheetHeader";
import type { FormController } from "./FormController";
import styles from "./ModelSheet.module.css";

export function openModelSheet(form: FormController): void {
  // Opening the sheet after a failed load also tries the load again. It isn't awaited, so the
  // sheet can show its progress. If `requireLogin` returns false, neither the load nor the sheet
  // starts.
  if (form.modelsState === "failed") {
    if (!session.requireLogin()) return;
    void form.loadModels();
  }
  void pages.openOverlay(<ModelSheet form={form} />);
}

const ModelSheet = observer(({ form }: { form: FormController }) => {
  const page = usePage();

  async function select(model: GenerationModel) {
    // While no model is selected the right side is undefined, so a first choice counts as new.
    const isNew = model.id !== form.model?.id;
    const question = {
      title: "切换模型",
      text: "切换模型将清空当前编辑内容，是否确认？",
      confirmLabel: "确认",
    };
    // The question is asked only when a different model would clear content. Declining returns
    // before `remove`, which leaves the sheet open and the old model in place.
    if (isNew && !form.isEmpty && !(await confirm(question))) return;
    if (isNew) form.selectModel(model);
    // Tapping the current model comes straight here and just closes the sheet.
    pages.remove(page);
  }

  return (
    <BottomSheet label="选择模型">
      <div className={styles.sheet}>
        <SheetHeader title="选择模型" />
        <ul>
          {form.models.map((model) => (
            <li key={model.id}>
              <button
                type="button"
                aria-pressed={model.id === form.model?.id}
                onClick={() => void select(model)}
              >
                <span className={styles.icon}>
                  {model.iconUrl && (
                    <CachedImage url={model.iconUrl} shown={square(44)} width={44} height={44} />
                  )}
                </span>
                <span className={styles.texts}>
                  <strong>{model.name}</strong>
                  <small>{model.detail}</small>
                </span>
                {model.id === form.model?.id && <Icon name="check" size={20} />}
              </button>
            </li>
          ))}
        </ul>
        {form.modelsState === "loading" && <p>加载中...</p>}
        {form.modelsState === "failed" && (
          <LoadFailed text="模型加载失败，请稍后重试" onRetry={() => void form.loadModels()} />
        )}
      </div>
    </BottomSheet>
  );
});
