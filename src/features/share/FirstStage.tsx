import type { SharedKind } from "../../posts/share/sharedPost";
import styles from "./SharedVideo.module.css";

interface Props {
  kind: SharedKind;
  url: string;
}

/** Hooks aren't allowed here, since `drawView` draws this view without React. */
export const FirstStage = ({ kind, url }: Props) =>
  kind === "image" ? (
    <img src={url} alt="" />
  ) : (
    <div className={styles.film}>
      <img className={styles.backdrop} src={url} alt="" />
      <img className={styles.still} src={url} alt="" data-fit="unknown" />
    </div>
  );
