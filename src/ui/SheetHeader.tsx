/*
 * Heads a sheet with its title and a close button, which asks the page stack to leave the page
 * around it.
 */
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import { Icon } from "./Icon";
import styles from "./SheetHeader.module.css";

export function SheetHeader({ title }: { title: string }) {
  const page = usePage();
  return (
    <header className={styles.header}>
      <h1>{title}</h1>
      <button type="button" aria-label="关闭" onClick={() => void pages.leave(page)}>
        <Icon name="close" size={20} />
      </button>
    </header>
  );
}
