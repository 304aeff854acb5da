/*
 * Shows a username in the short form from `UsernameDisplay`.
 */
import { UsernameDisplay } from "./format/UsernameDisplay";
import styles from "./UsernameText.module.css";

export function UsernameText({ name }: { name: string }) {
  return <span className={styles.name}>{UsernameDisplay.toShortUsername(name)}</span>;
}
