import type { CSSProperties } from "react";
import { hueOf } from "../posts/placeholderCover";
import styles from "./DrawnCover.module.css";

/** Rows of hills, from the farthest to the nearest. They are so wide that covers can show different parts. */
const HILLS = [
  "M0 58S13 46 26 46S37 62 50 62S66 42 78 42S95 60 108 60S117 50 130 50S139 64 152 64S171 44 184 44S201 60 214 60S227 50 240 50V120H0",
  "M0 66S9 74 22 74S41 58 58 58S79 76 92 76S109 62 124 62S147 78 160 78S179 60 196 60S215 74 228 74S234 72 240 72V120H0",
  "M0 86S19 76 36 76S57 90 76 90S98 78 118 78S147 92 160 92S180 80 200 80S227 88 240 88V120H0",
];

interface Props {
  id: string;
  title: string;
  genre: string;
}

/**
 * Stands in for a script's cover that is missing or can't be loaded. Hidden from screen readers, since the
 * page has the title beside it.
 */
export function DrawnCover({ id, title, genre }: Props) {
  const hue = hueOf(id);
  const left = hue % 150;
  const moon = { cx: left + 26 + ((hue * 7) % 40), cy: 29 };
  // Leaves out the yellows, which are muddy when they are dark.
  const look = { "--hue": 140 + hue * 0.8, "--size": `${sizeOfLetters(title)}cqi` };
  return (
    <span className={styles.cover} style={look as CSSProperties} aria-hidden>
      <svg viewBox={`${left} 0 90 120`} preserveAspectRatio="xMidYMid slice">
        <circle {...moon} r="20" opacity="0.12" />
        <circle {...moon} r="11" />
        {HILLS.map((hills) => (
          <path key={hills} d={hills} />
        ))}
      </svg>
      <span className={styles.words} data-title={title} data-genre={genre} />
    </span>
  );
}

/** The size of the title's letters, in hundredths of the cover's width. */
function sizeOfLetters(title: string): number {
  // Two Latin letters are about as wide as one Chinese character.
  const { length } = title.replaceAll(/[ -~]{2}/g, "口");
  const lines = Math.ceil(length / 6);
  return lines > 2 ? 11 : Math.min((80 * lines) / length, 16);
}
