import { UsernameDisplay } from "./format/UsernameDisplay";
import styles from "./UsernameText.module.css";

/** A name on one line, in the style of the text around it. */
export function UsernameText({ name }: { name: string }) {
  return <span className={styles.name}>{UsernameDisplay.toShortUsername(name)}</span>;
}
