/*
 * Draws a small frame in the shape of a ratio such as "3:4", marked when it is taller than wide.
 */
import styles from "./RatioSheet.module.css";

/** A frame of that shape. */
export const RatioSign = ({ ratio }: { ratio: string }) => (
  <span className={styles.sign} aria-hidden>
    <i data-tall={isTall(ratio)} style={{ aspectRatio: ratio.replace(":", " / ") }} />
  </span>
);

function isTall(ratio: string): boolean {
  const [width = 1, height = 1] = ratio.split(":").map(Number);
  return height > width;
}
