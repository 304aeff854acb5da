import type { CSSProperties } from "react";
import { Icon } from "../../ui/Icon";
import styles from "./ColorSwatch.module.css";

interface Props {
  label: string;
  /** The colour to choose. Without one, the swatch shows the app's present colour. */
  colour?: string;
  isChosen: boolean;
  /** Whether this is the stored colour. The app keeps using it while 动态取色 is chosen. */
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
