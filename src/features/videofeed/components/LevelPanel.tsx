/*
 * Draws a vertical level control with an icon button below it. Touches and drags on the track, as
 * well as changes from the keyed slider, go to onChange; the panel keeps no value itself, so the
 * caller must pass the new one back.
 */
import type { PointerEvent } from "react";
import { Icon, type IconName } from "../../../ui/Icon";
import frame from "../../../ui/frame.module.css";
import { keepTouches } from "../../../ui/keepTouches";
import { Slider } from "../../../ui/Slider";
import styles from "./LevelPanel.module.css";

interface Props {
  label: string;
  icon: IconName;
  /** From 0 to 1. */
  value: number;
  onChange: (value: number) => void;
  /**
   * Without this function the icon button is disabled.
   */
  onIcon?: () => void;
}

export function LevelPanel({ label, icon, value, onChange, onIcon }: Props) {
  // The top of the track is 1 and the bottom 0: at 50 pixels down a track of 200, the value is
  // 0.75. A captured drag can run past either end, hence the limits.
  function follow({ nativeEvent, currentTarget, buttons, type }: PointerEvent<HTMLElement>) {
    // A mouse also sends moves while it merely hovers.
    if (type === "pointermove" && buttons === 0) return;
    // Measures within the track, since the whole view may be rotated.
    onChange(Math.min(1, Math.max(0, 1 - nativeEvent.offsetY / currentTarget.offsetHeight)));
  }

  return (
    <div className={styles.panel}>
      <div
        ref={(track) => keepTouches(track!)}
        className={styles.track}
        onPointerDown={(event) => {
          // Keeps the moves coming to the track after the finger has left it.
          event.currentTarget.setPointerCapture(event.pointerId);
          follow(event);
        }}
        onPointerMove={follow}
      >
        <div className={frame.keyed}>
          <Slider
            label={label}
            min={0}
            max={1}
            step={0.1}
            value={value}
            valueText={`${Math.round(value * 100)}%`}
            onChange={onChange}
          />
        </div>
        <span style={{ height: `${value * 100}%` }} />
      </div>
      <button type="button" aria-label={`${label}开关`} disabled={!onIcon} onClick={onIcon}>
        <Icon name={icon} size={20} />
      </button>
    </div>
  );
}
