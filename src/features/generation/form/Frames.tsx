/*
 * Shows the places for the first and last frame of a video, as far as the form takes them. Picked
 * files go to `FormMedia.set`, and the tiles follow from its observed fields. With both frames on
 * show, a button between them exchanges the two.
 */
import { observer } from "mobx-react-lite";
import { messageOf } from "../../../api/ApiError";
import { picker } from "../../../platform/picker";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { FormSection } from "../../../ui/form/FormSection";
import { Icon } from "../../../ui/Icon";
import type { FormController } from "./FormController";
import type { Single } from "./FormMedia";
import styles from "./Frames.module.css";
import { AddTile, MediumTile } from "./MediumTile";
import { openModelSheet } from "./ModelSheet";

/**
 * The order here is the order of the tiles and of the names in the title. `place` serves as the
 * key in both the model and the media.
 */
const FRAMES = [
  { place: "firstFrame", name: "首帧" },
  { place: "lastFrame", name: "尾帧" },
] as const;

export const Frames = observer(({ form }: { form: FormController }) => {
  const { media, model } = form;
  const taken = FRAMES.filter(({ place }) => form.takes(place));
  if (taken.length === 0) return null;

  // One required frame marks the whole section: with both taken and only the first required, the
  // title is "上传首帧尾帧 *". Until a model is loaded there is no star.
  const isRequired = taken.some(({ place }) => model?.[place] === "required");

  async function pick(place: Single) {
    // Without any model it is unknown which pictures fit, so the model sheet opens in place of the
    // picker.
    if (form.lacksModels) return openModelSheet(form);
    try {
      const file = await picker.pickImage();
      // Without a file, the frame already there stays.
      if (file) await media.set(place, file);
    } catch (error) {
      CustomSnackBar.showCenterToast(`选择图片失败: ${messageOf(error)}`);
    }
  }

  return (
    <FormSection title={`上传${taken.map(({ name }) => name).join("")}${isRequired ? " *" : ""}`}>
      <div className={styles.frames} data-alone={taken.length === 1}>
        {taken.map(({ place, name }) => {
          // Read while rendering, so a swap or a removal redraws the tiles.
          const upload = media[place];
          return (
            <div key={place} className={styles.frame}>
              {upload ? (
                <MediumTile
                  upload={upload}
                  name={name}
                  fit={taken.length === 1 ? "contain" : "cover"}
                  onReplace={() => void pick(place)}
                  onRemove={() => media.remove(place)}
                />
              ) : (
                <AddTile label={`添加${name}图`} onAdd={() => void pick(place)} />
              )}
            </div>
          );
        })}
        {taken.length === 2 && (
          <button
            type="button"
            className={styles.swap}
            aria-label="交换首帧和尾帧"
            disabled={!media.firstFrame && !media.lastFrame}
            onClick={() => media.swapFrames()}
          >
            <Icon name="swap" size={18} />
          </button>
        )}
      </div>
    </FormSection>
  );
});
