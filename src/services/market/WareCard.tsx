/*
 * Draws one item on offer as a single large button with its picture, title, note, price and mark.
 * It keeps no state of its own, and a click anywhere on it calls `onOpen`.
 */
import type { ReactNode } from "react";
import { CachedImage } from "../../media/CachedImage";
import { partOfScreen } from "../../media/ShownSize";
import { priceText } from "../../ui/format/priceText";
import styles from "./WareCard.module.css";

/**
 * Used for both the size to load and the layout, so that the two can't drift apart.
 */
const ASPECT_RATIO = 3 / 4;

interface Props {
  picture: string | undefined;
  emptyPicture: ReactNode;
  title: string;
  note: ReactNode;
  /** Undefined if the item isn't for sale. */
  price: number | undefined;
  /** Such as "已拥有" (owned). */
  mark?: string | undefined;
  onOpen: () => void;
}

/**
 * A price of 0 still prints a text and sets `data-free` for the styles, while an undefined price
 * prints nothing.
 */
export function WareCard({ picture = "", emptyPicture, title, note, price, mark, onOpen }: Props) {
  return (
    <button type="button" className={styles.card} onClick={onOpen}>
      <CachedImage
        className={styles.picture}
        url={picture}
        shown={partOfScreen(1 / 2, ASPECT_RATIO)}
        aspectRatio={ASPECT_RATIO}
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
