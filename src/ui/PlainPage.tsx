import { pages } from "../kernel/PageStack";
import emptyPicture from "./assets/empty.svg";
import { Icon } from "./Icon";
import styles from "./PlainPage.module.css";

interface Props {
  title: string;
  text?: string;
  /** Tabs have nowhere to go back to. */
  withoutBack?: boolean;
}

/** A title bar over one line of text. */
export function PlainPage({ title, text = "敬请期待", withoutBack = false }: Props) {
  return (
    <main className={styles.page}>
      <header className={styles.bar}>
        {!withoutBack && (
          <button type="button" aria-label="返回" onClick={() => void pages.back()}>
            <Icon name="back" size={24} />
          </button>
        )}
        <h1>{title}</h1>
      </header>
      <div className={styles.content}>
        <img src={emptyPicture} alt="" width={160} height={120} />
        <p>{text}</p>
      </div>
    </main>
  );
}
