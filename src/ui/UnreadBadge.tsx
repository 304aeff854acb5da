import styles from "./UnreadBadge.module.css";

interface Props {
  count: number;
  /** For its place over the corner of an icon. */
  className?: string | undefined;
}

/** How much is unread; nothing when all is read. */
export function UnreadBadge({ count, className = "" }: Props) {
  if (count <= 0) return null;
  return (
    <span className={`${styles.badge} ${className}`}>
      {count < 100 ? count : "99+"}
      <span className={styles.spoken}>条未读</span>
    </span>
  );
}
