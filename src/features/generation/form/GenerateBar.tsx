/*
 * The bar at the foot of the form, with a summary of the settings and the button that starts a
 * run. The summary opens a sheet, whose result goes back into the form through `choose`. That
 * changes the computed job, and the controller fetches a new price, which this bar then shows.
 */
import { observer } from "mobx-react-lite";
import { shapeOf } from "../../../generation/GenerationModel";
import { GradientButton } from "../../../ui/GradientButton";
import { Icon } from "../../../ui/Icon";
import type { FormController } from "./FormController";
import styles from "./GenerateBar.module.css";
import { chooseSettings } from "./SettingsSheet";

interface Props {
  form: FormController;
  /**
   * In pixels, upwards: 300 moves the bar by -300px.
   */
  raisedBy: number;
}

export const GenerateBar = observer(({ form, raisedBy }: Props) => {
  const { isSending } = form;
  // Undefined while no price is known. The number and its part of the label are then left out, but
  // the button still works.
  const { value: price } = form.price;
  return (
    <footer className={styles.bar} style={{ translate: `0 ${-raisedBy}px` }}>
      <SettingsButton form={form} />
      <GradientButton
        className={styles.generate}
        busy={isSending}
        aria-label={price === undefined ? "生成" : `生成，需要${price}积分`}
        onClick={() => void form.generate()}
      >
        <Sparkle />
        {price !== undefined && <span className={styles.price}>{price}</span>}
        生成
      </GradientButton>
    </footer>
  );
});

const SettingsButton = observer(({ form }: { form: FormController }) => {
  const { model, settings, kind, followsOriginal } = form;
  const summary = model ? summaryOf(form) : [];
  // A remake keeps the settings of its post, so it offers no change here.
  if (!model || followsOriginal || summary.length === 0) return null;

  async function change() {
    // The button is shown only with a model, but TypeScript does not carry that check into this
    // function.
    const chosen = await chooseSettings({ model: model!, settings, isVideo: kind === "video" });
    if (!chosen) return;
    const { ratio, resolution, duration, count } = chosen;
    // Only these four are written back, so a prompt or scene stays as it is in the form.
    form.choose({ ratio, resolution, duration, count });
  }

  return (
    <button
      type="button"
      className={styles.settings}
      aria-label={`生成设置：${summary.join("，")}`}
      aria-haspopup="dialog"
      onClick={() => void change()}
    >
      {summary.map((part) => (
        <span key={part}>{part}</span>
      ))}
      <Icon name="chevronRight" size={14} />
    </button>
  );
});

/**
 * Builds the short texts of the button and of its label. For a video, a duration labelled "5秒"
 * becomes "5s", and a value the model does not list is left out. The model must be there for a
 * video, which `SettingsButton` sees to by calling this only with one.
 */
function summaryOf({ model, settings, kind }: FormController): readonly string[] {
  const { ratio, resolution, duration, count } = settings;
  const shape = shapeOf(ratio);
  if (kind === "image") return [shape, `${count}张`].filter(Boolean);
  const length = model!.durations.all.find(({ value }) => value === duration)?.label;
  const quality = model!.resolutions.all.find(({ value }) => value === resolution)?.label;
  return [length?.replace("秒", "s"), quality, shape].filter(
    (part) => part !== undefined && part !== "",
  ) as string[];
}

/**
 * Hidden from screen readers, since the button has a label of its own, and drawn in the colour of
 * the button's text.
 */
function Sparkle() {
  return (
    <svg aria-hidden width="18" height="18" viewBox="0 0 18 18" fill="currentColor">
      <path d="M7.5 2.5c.7 3.6 1.9 4.8 5.5 5.5-3.6.7-4.800 1.900-5.500 5.500C6.800 9.900 5.600 8.700 2 8c3.600-.7 4.800-1.900 5.500-5.500Z" />
      <path d="M13.800 10.500c.3 1.700.9 2.300 2.600 2.600-1.700.3-2.300.9-2.600 2.600-.3-1.700-.9-2.300-2.600-2.600 1.700-.3 2.300-.9 2.600-2.600Z" />
    </svg>
  );
}
