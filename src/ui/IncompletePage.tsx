import { NoData } from "./NoData";
import styles from "./IncompletePage.module.css";
import { TitleBar } from "./TitleBar";

interface Props {
  title: string;
  text: string;
}

/** For a page that is opened without a usable value that it needs, such as the id of a post. */
export function IncompletePage({ title, text }: Props) {
  return (
    <main className={styles.page}>
      <TitleBar title={title} />
      <NoData text={text} />
    </main>
  );
}
