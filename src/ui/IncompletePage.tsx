import { NoData } from "./NoData";
import styles from "./IncompletePage.module.css";
import { TitleBar } from "./TitleBar";

interface Props {
  title: string;
  text: string;
}

/** Stands in for a page that was opened without what it is about, and says what is missing. */
export function IncompletePage({ title, text }: Props) {
  return (
    <main className={styles.page}>
      <TitleBar title={title} />
      <NoData text={text} />
    </main>
  );
}
