/*
 * Lets the user add, replace and remove the reference pictures of a generation, up to the number
 * the model takes. The uploads live in `form.media`; this section picks files, hands them over and
 * redraws when the observed list changes. Adding, also from the empty state, runs through `add`,
 * and both adding and replacing go through `pick`, which reports errors.
 */
import { observer } from "mobx-react-lite";
import { messageOf } from "../../../api/ApiError";
import { pickPicturesForAi } from "../../../generation/references/pickReferenceImage";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { FormSection } from "../../../ui/form/FormSection";
import type { FormController } from "./FormController";
import { AddTile, MediumTile } from "./MediumTile";
import { openModelSheet } from "./ModelSheet";
import styles from "./ReferencePictures.module.css";
import { LARGEST_UPLOAD_MB } from "../../../upload/uploadLimits";

export const ReferencePictures = observer(({ form }: { form: FormController }) => {
  const { media, model } = form;
  if (!form.takes("references")) return null;
  const { references } = media;
  // With no model selected there is no limit yet. `count` is left empty in that case, as it would
  // otherwise read "(0/Infinity)".
  const most = model?.mostReferences ?? Infinity;

  function add() {
    // Without models the tap leads to the model sheet, and no picture is picked.
    if (form.lacksModels) return openModelSheet(form);
    // Several files may be picked only if more than one place is free: with 3 of 4 taken, 4 - 3 >
    // 1 is false and the picker takes one. `most` goes along because the picker is told only
    // whether to allow several, not how many.
    void pick(most - references.length > 1, (files) => media.addReferences(files, most));
  }
  const count = model ? `(${references.length}/${most})` : "";

  return (
    <FormSection title={`上传参考图${model?.references === "required" ? " *" : ""}`}>
      {references.length === 0 ? (
        <div className={styles.empty}>
          <AddTile
            label={`添加参考图片${count}`}
            hint={`支持最大${LARGEST_UPLOAD_MB.reference}MB的JPG/PNG`}
            onAdd={add}
          />
        </div>
      ) : (
        <ul className={styles.row}>
          {references.map((upload, index) => (
            <li key={upload.id}>
              <MediumTile
                upload={upload}
                name={`参考${index + 1}`}
                onReplace={() =>
                  void pick(false, ([file]) => media.replaceReference(upload, file!))
                }
                onRemove={() => media.removeReference(upload)}
              />
            </li>
          ))}
          {references.length < most && (
            <li>
              <AddTile label={`添加${count}`} onAdd={add} />
            </li>
          )}
        </ul>
      )}
    </FormSection>
  );
});

/**
 * Calls `use` only with at least one file, which is what lets the replace callback rely on
 * `file!`. `use` is awaited inside the try, so its failures show the same toast as those of the
 * picker.
 */
async function pick(
  multiple: boolean,
  use: (files: readonly File[]) => Promise<void>,
): Promise<void> {
  try {
    const files = await pickPicturesForAi({ multiple });
    if (files.length > 0) await use(files);
  } catch (error) {
    CustomSnackBar.showCenterToast(`选择图片失败: ${messageOf(error)}`);
  }
}
