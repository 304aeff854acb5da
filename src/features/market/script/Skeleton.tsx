/*
 * Holds the place of content that is still loading, hidden from screen readers.
 */
import styles from "./Skeleton.module.css";

/**
 * Widths can repeat, so the index is the key.
 */
const BARS = ["40%", "100%", "100%", "70%"];

export const Skeleton = ({ hasCover = false }: { hasCover?: boolean }) => (
  <div className={hasCover ? styles.head : styles.place} aria-hidden>
    {hasCover && <span className={styles.cover} />}
    {BARS.map((width, index) => (
      <span key={index} style={{ width }} />
    ))}
  </div>
);
