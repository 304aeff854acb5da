import { placeholderCover } from "../posts/placeholderCover";
import styles from "./DrawnCover.module.css";

interface Props {
  /**
   * Decides the colours. For a script on offer it is the id in the market, so that everybody sees the same.
   */
  id: string;
  genre: string;
}

/** In place of a cover that a script doesn't have. */
export const DrawnCover = ({ id, genre }: Props) => (
  <span className={styles.cover}>
    <img src={placeholderCover(id)} alt="" />
    <span>{genre || "剧本"}</span>
  </span>
);
