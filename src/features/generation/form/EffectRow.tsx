/*
 * Lets a person pick one of the chosen model's scenes. The row shows the current scene and opens a
 * sheet over the page; a tap in the sheet writes the scene into the form and closes the sheet.
 * Both parts observe the same form, so nothing is passed back and the row shows the new name by
 * itself.
 */
import { observer } from "mobx-react-lite";
import { usePage } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { BottomSheet } from "../../../ui/BottomSheet";
import { Icon } from "../../../ui/Icon";
import { SheetHeader } from "../../../ui/SheetHeader";
import styles from "./EffectRow.module.css";
import type { FormController } from "./FormController";

export const EffectRow = observer(({ form }: { form: FormController }) => {
  const { model, settings } = form;
  if (!model?.scenes.length) return null;
  // Undefined if the settings name no scene of this model; the row then asks for a choice.
  const chosen = model.scenes.find(({ value }) => value === settings.scene);

  return (
    <button
      type="button"
      className={styles.row}
      aria-haspopup="dialog"
      onClick={() => void pages.openOverlay(<EffectSheet form={form} />)}
    >
      <Icon name="film" size={22} />
      参考模板
      <span data-chosen={chosen !== undefined}>{chosen?.name ?? "请选择模板"}</span>
      <Icon name="chevronRight" size={18} />
    </button>
  );
});

const EffectSheet = observer(({ form }: { form: FormController }) => {
  const page = usePage();
  return (
    <BottomSheet label="参考模版">
      <div className={styles.sheet}>
        <SheetHeader title="参考模版" />
        <ul>
          {form.model?.scenes.map(({ name, value }) => (
            <li key={value}>
              <button
                type="button"
                aria-pressed={value === form.settings.scene}
                onClick={() => {
                  // There is no step to confirm: the tap itself is the choice, and the sheet goes
                  // right after it.
                  form.choose({ scene: value });
                  pages.remove(page);
                }}
              >
                {name}
                {value === form.settings.scene && <Icon name="check" size={20} />}
              </button>
            </li>
          ))}
        </ul>
      </div>
    </BottomSheet>
  );
});
