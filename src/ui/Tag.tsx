/*
 * Renders short labels as tinted chips, alone or as a row; the colour reaches the style sheet as
 * `--colour`.
 */
import type { CSSProperties } from "react";
import styles from "./Tag.module.css";

/** `color` tints the text and the background. */
export function Tag({
  color = "var(--accent-text)",
  children,
}: {
  color?: string;
  children: string;
}) {
  return (
    <span className={styles.tag} style={{ "--colour": color } as CSSProperties}>
      {children}
    </span>
  );
}

/**
 * An empty list renders nothing, not an empty paragraph. The texts are keys, so they must differ.
 */
export const Tags = ({ tags, color }: { tags: readonly string[]; color?: string }) =>
  tags.length > 0 && (
    <p className={styles.tags}>
      {tags.map((tag) => (
        <Tag key={tag} color={color}>
          {tag}
        </Tag>
      ))}
    </p>
  );
