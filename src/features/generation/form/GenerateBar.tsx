import { observer } from "mobx-react-lite";
import { shapeOf } from "../../../generation/GenerationJob";
import { GradientButton } from "../../../ui/GradientButton";
import type { FormController } from "./FormController";
import styles from "./GenerateBar.module.css";
import { chooseSettings } from "./SettingsSheet";
import { Sparkle } from "./Sparkle";

interface Props {
  form: FormController;
  /** By the keyboard, in pixels. */
  raisedBy: number;
}

/** The settings in short, and the button that begins the run, with its price. */
export const GenerateBar = observer(({ form, raisedBy }: Props) => {
  const { isGenerating } = form;
  const { value: price } = form.price;
  return (
    <footer className={styles.bar} style={{ translate: `0 ${-raisedBy}px` }}>
      <SettingsButton form={form} />
      <GradientButton
        className={styles.generate}
        busy={isGenerating}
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
  if (!model || followsOriginal || summary.length === 0) return null;

  async function change() {
    const chosen = await chooseSettings({ model: model!, settings, isVideo: kind === "video" });
    if (!chosen) return;
    const { ratio, resolution, duration, count } = chosen;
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
    </button>
  );
});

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
