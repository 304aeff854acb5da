/*
 * Lets the user adjust the settings of a generation in a bottom sheet and returns them as a
 * promise. `chooseSettings` opens the sheet, which edits a draft of its own, and the confirm
 * button closes the page with that draft as the result. The caller's settings are never changed in
 * place, so the caller must apply what it gets. Which groups appear depends on what the model
 * offers.
 */
import { type ReactNode, useState } from "react";
import { type Choice, type GenerationModel, shapeOf } from "../../../generation/GenerationModel";
import type { RunSettings } from "../../../generation/GenerationJob";
import { usePage } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { BottomSheet } from "../../../ui/BottomSheet";
import { ChoiceChips } from "../../../ui/form/ChoiceChips";
import { GradientButton } from "../../../ui/GradientButton";
import { SheetHeader } from "../../../ui/SheetHeader";
import { Slider } from "../../../ui/Slider";
import styles from "./SettingsSheet.module.css";

interface Props {
  model: GenerationModel;
  /**
   * Decides the wording of the ratio group and whether the count slider appears, which is for
   * pictures only.
   */
  isVideo: boolean;
  settings: RunSettings;
}

/**
 * The result may be undefined, so a caller must keep its old settings in that case.
 */
export function chooseSettings(props: Props): Promise<RunSettings | undefined> {
  return pages.openOverlay(<SettingsSheet {...props} />);
}

/**
 * A group whose list of choices is empty is left out. Each ratio button draws a small frame in its
 * own shape: CSS wants a slash in `aspect-ratio`, so "3:4" becomes "3/4".
 */
function SettingsSheet({ model, isVideo, settings }: Props) {
  const page = usePage();
  // The given settings are only the starting value; later changes of the prop don't reach the open
  // sheet.
  const [chosen, setChosen] = useState(settings);
  // Makes a new object each time, since React redraws only for a new reference. Fields that aren't
  // in `changes` keep their draft values, including those of groups not shown.
  const choose = (changes: Partial<RunSettings>) => setChosen({ ...chosen, ...changes });
  const { ratios, durations, resolutions, mostPictures } = model;

  return (
    <BottomSheet label="生成设置">
      <div className={styles.sheet}>
        <SheetHeader title="生成设置" />
        <div className={styles.groups}>
          {durations.all.length > 0 && (
            <Group title="视频时长" value={labelOf(durations.all, chosen.duration)}>
              <ChoiceChips
                label="视频时长"
                options={durations.all}
                value={chosen.duration}
                onChange={(duration) => choose({ duration })}
              />
            </Group>
          )}
          {resolutions.all.length > 0 && (
            <Group title="视频分辨率" value={labelOf(resolutions.all, chosen.resolution)}>
              <ChoiceChips
                label="视频分辨率"
                options={resolutions.all}
                value={chosen.resolution}
                onChange={(resolution) => choose({ resolution })}
              />
            </Group>
          )}
          {ratios.all.length > 0 && (
            <Group title={isVideo ? "视频比例" : "图片比例"} value={shapeOf(chosen.ratio)}>
              <div className={styles.ratios}>
                {ratios.all.map((choice) => (
                  <button
                    key={choice.value}
                    type="button"
                    aria-pressed={choice.value === chosen.ratio}
                    onClick={() => choose({ ratio: choice.value })}
                  >
                    <i style={{ aspectRatio: shapeOf(choice.value).replace(":", "/") }} />
                    {shapeOf(choice.value)}
                    <small>{qualityOf(choice)}</small>
                  </button>
                ))}
              </div>
            </Group>
          )}
          {!isVideo && (
            <Group title="生成数量" value={`${chosen.count}张`}>
              <Slider
                label="生成数量"
                min={1}
                max={mostPictures}
                value={chosen.count}
                valueText={`${chosen.count}张`}
                onChange={(count) => choose({ count })}
              />
            </Group>
          )}
        </div>
        <GradientButton className={styles.confirm} onClick={() => pages.remove(page, chosen)}>
          确定
        </GradientButton>
      </div>
    </BottomSheet>
  );
}

interface GroupProps {
  title: string;
  value: string;
  children: ReactNode;
}

/**
 * Repeats the current value in the heading, next to the control that changes it.
 */
function Group({ title, value, children }: GroupProps) {
  return (
    <section>
      <h2>
        {title}：<em>{value}</em>
      </h2>
      {children}
    </section>
  );
}

/**
 * Gives an empty text when the value is undefined or isn't among the model's choices, so a setting
 * the model doesn't offer leaves the heading blank.
 */
function labelOf<Value>(choices: readonly Choice<Value>[], value: Value | undefined): string {
  return choices.find((choice) => choice.value === value)?.label ?? "";
}

/**
 * Judges by the longer side, so upright and wide pictures are treated alike. A size of 2048 by
 * 1152 gives 2048 and the 2K label, 4096 by 2304 the 4K label, and 1024 by 1024 none. A choice
 * without sizes counts as 0 and gets no label. The larger bound must be tested first, because 4096
 * also passes the second test.
 */
function qualityOf({ width = 0, height = 0 }: Choice<string>): string {
  const longest = Math.max(width, height);
  if (longest >= 4000) return "超清4K";
  return longest >= 2000 ? "高清2K" : "";
}
