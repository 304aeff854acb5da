import type { CSSProperties } from "react";
import { Icon } from "../../ui/Icon";
import styles from "./ColorSwatch.module.css";

interface Props {
  label: string;
  /** Without one it shows the colour that the app has now. */
  colour?: string;
  isChosen: boolean;
  /** The colour to come back to, while the system's go first. */
  isKept?: boolean;
  onTap: () => void;
}

export function ColorSwatch({ label, colour, isChosen, isKept = isChosen, onTap }: Props) {
  return (
    <button
      type="button"
      className={styles.option}
      style={{ "--colour": colour } as CSSProperties}
      aria-pressed={isChosen}
      data-kept={isKept || undefined}
      onClick={onTap}
    >
      <span className={colour ? styles.swatch : styles.dynamic}>
        <Icon name="check" size={20} />
      </span>
      {label}
    </button>
  );
}
