import { NoData } from "./NoData";
import styles from "./PlainPage.module.css";
import { TitleBar } from "./TitleBar";

interface Props {
  title: string;
  text: string;
}

/** A title bar over one line of text. */
export function PlainPage({ title, text }: Props) {
  return (
    <main className={styles.page}>
      <TitleBar title={title} />
      <NoData text={text} />
    </main>
  );
}
