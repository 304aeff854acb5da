/*
 * Shows the winner lines one at a time, moving on when the animation of one ends.
 */
import { useState } from "react";
import horn from "../assets/horn.svg";
import styles from "./WinnersMarquee.module.css";

export function WinnersMarquee({ lines }: { lines: readonly string[] }) {
  const [turn, setTurn] = useState(0);
  // Without lines, turn % 0 is NaN and text is undefined.
  const text = lines[turn % lines.length];
  if (!text) return null;
  return (
    <p className={styles.strip}>
      <img src={horn} alt="" width={20} height={20} />
      <span className={styles.window}>
        <span key={`${turn} ${text}`} ref={markLong} onAnimationEnd={() => setTurn(turn + 1)}>
          {text}
        </span>
      </span>
    </p>
  );
}

/**
 * Marks lines wider than their window for the stylesheet.
 */
function markLong(line: HTMLElement | null): void {
  if (line) line.dataset.long = String(line.offsetWidth > line.parentElement!.offsetWidth);
}
