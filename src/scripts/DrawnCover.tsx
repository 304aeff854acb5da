import { placeholderCover } from "../posts/placeholderCover";
import styles from "./DrawnCover.module.css";

interface Props {
  /**
   * Determines the colours. For a script in the market, this is its id there, so that everybody sees the
   * same.
   */
  id: string;
  genre: string;
}

/** Draws a cover with the script's genre, for scripts without a cover picture. */
export const DrawnCover = ({ id, genre }: Props) => (
  <span className={styles.cover}>
    <img src={placeholderCover(id)} alt="" />
    <span>{genre || "剧本"}</span>
  </span>
);
