import type { ReactNode } from "react";
import { CachedImage } from "../../media/CachedImage";
import { partOfScreen } from "../../media/ShownSize";
import { priceText } from "../../ui/format/priceText";
import styles from "./WareCard.module.css";

/** Of the picture: width over height. */
const SHAPE = 3 / 4;

interface Props {
  picture: string | undefined;
  /** In the picture's place when there is none. */
  emptyPicture: ReactNode;
  title: string;
  /** One line below the title. */
  note: ReactNode;
  /** None for what isn't on offer. */
  price: number | undefined;
  /** What the person has to do with it already, such as "已拥有". */
  mark?: string | undefined;
  onOpen: () => void;
}

/** Something on offer in a market, one of two in a row. */
export function WareCard({ picture = "", emptyPicture, title, note, price, mark, onOpen }: Props) {
  return (
    <button type="button" className={styles.card} onClick={onOpen}>
      <CachedImage
        className={styles.picture}
        url={picture}
        shown={partOfScreen(1 / 2, SHAPE)}
        aspectRatio={SHAPE}
        loading="lazy"
        errorView={emptyPicture}
      />
      <strong>{title}</strong>
      <small>{note}</small>
      <span className={styles.price} data-free={price === 0}>
        {price !== undefined && priceText(price)}
        {mark && <em>{mark}</em>}
      </span>
    </button>
  );
}
