import { UsernameDisplay } from "./format/UsernameDisplay";
import styles from "./UsernameText.module.css";

/** A username, shortened to fit on one line. */
export function UsernameText({ name }: { name: string }) {
  return <span className={styles.name}>{UsernameDisplay.toShortUsername(name)}</span>;
}
