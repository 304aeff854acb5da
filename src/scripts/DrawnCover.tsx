import { placeholderCover } from "../posts/placeholderCover";
import styles from "./DrawnCover.module.css";

interface Props {
  /** The one on the market where the script is on offer, so that it looks the same for everybody. */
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
