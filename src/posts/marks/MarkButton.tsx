/*
 * Shows an icon with a count, and answers a tap with a haptic and a call of `onTap`. It doesn't
 * keep the mark itself: the look changes only when the caller passes a new `isOn` or `count`.
 */
import { type ReactNode, useState } from "react";
import { haptics } from "../../platform/haptics";
import { formatCount } from "../../ui/format/formatCount";
import styles from "./MarkButton.module.css";

interface Props {
  label: string;
  count: number;
  format?: (count: number) => string;
  /** Missing for buttons that set no mark, such as sharing. */
  isOn?: boolean | undefined;
  onTap: () => unknown;
  feel?: keyof typeof haptics;
  className?: string | undefined;
  children: ReactNode;
}

export function MarkButton(props: Props) {
  const { label, count, format = formatCount, isOn, onTap } = props;
  const { feel = "light", className = "", children } = props;
  // Stays true from the first tap on. A mark that was already on when the button appeared
  // therefore doesn't beat.
  const [wasTapped, setTapped] = useState(false);

  function tap() {
    haptics[feel]();
    setTapped(true);
    onTap();
  }

  return (
    <button
      type="button"
      className={`${styles.mark} ${className}`}
      aria-label={`${label} ${count}`}
      aria-pressed={isOn}
      data-beats={wasTapped && isOn}
      onClick={tap}
    >
      {children}
      <span>{format(count)}</span>
    </button>
  );
}
