import styles from "./UnreadBadge.module.css";

interface Props {
  count: number;
  /** Places the badge over the corner of an icon. */
  className?: string | undefined;
}

export function UnreadBadge({ count, className = "" }: Props) {
  if (count <= 0) return null;
  return (
    <span className={`${styles.badge} ${className}`}>
      {count < 100 ? count : "99+"}
      <span className={styles.spoken}>条未读</span>
    </span>
  );
}
