/*
 * Calculates a card's height from the sizes in its stylesheet, without drawing it. It has to add
 * up the same parts that the card shows.
 */
import { countLines } from "../../ui/countLines";
import { sizesIn } from "../../ui/sizesIn";
import type { CardFace } from "./CardFace";
import { titleOf } from "./titleOf";
import styles from "./WaterfallCard.module.css";

export interface CardLook {
  readonly width: number;
  /** The chosen text size, relative to the usual one. */
  readonly textScale: number;
  readonly showPublishTime: boolean;
}

export function cardHeight(item: CardFace, look: CardLook): number {
  const size = sizesIn(styles, look.textScale);
  const room = look.width - 2 * size("sides");
  const lines = countLines(titleOf(item), room, size("titleSize"));
  // With no lines this is 0, so an untitled card gets no space for a title either.
  const title = lines && size("space") + lines * size("titleLine");
  const author = size("authorLine") + (look.showPublishTime ? size("timeLine") : 0);
  // The ratio is width to height: a width of 180 at 0.75 gives a cover 240 high.
  return Math.ceil(look.width / size("coverRatio") + title + author + 2 * size("space"));
}
