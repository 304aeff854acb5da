import type { CSSProperties, PointerEvent } from "react";
import styles from "./Slider.module.css";

interface Props {
  /** The name for screen readers. */
  label: string;
  min: number;
  max: number;
  step?: number;
  value: number;
  /** The value as text for screen readers, where the number alone says little. */
  valueText?: string;
  onChange: (value: number) => void;
}

/** Keeps a sheet around the slider from following the finger. */
const keepFromSheet = (event: PointerEvent) => event.stopPropagation();

export function Slider({ label, min, max, step = 1, value, valueText, onChange }: Props) {
  const filled = { "--filled": (value - min) / (max - min || 1) } as CSSProperties;
  return (
    <input
      className={styles.slider}
      style={filled}
      type="range"
      aria-label={label}
      aria-valuetext={valueText}
      min={min}
      max={max}
      step={step}
      value={value}
      onChange={(event) => onChange(event.target.valueAsNumber)}
      onPointerDown={keepFromSheet}
      onPointerMove={keepFromSheet}
    />
  );
}
