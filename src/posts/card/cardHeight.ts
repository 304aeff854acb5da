import { countLines } from "../../ui/countLines";
import { sizesIn } from "../../ui/sizesIn";
import type { CardFace } from "./CardFace";
import { titleOf } from "./titleOf";
import styles from "./WaterfallCard.module.css";

export interface CardLook {
  /** Of the whole card, in pixels. */
  readonly width: number;
  /** How much larger than usual the person wants texts. */
  readonly textScale: number;
  readonly showPublishTime: boolean;
}

/** How high a card is, known before it is drawn. */
export function cardHeight(item: CardFace, look: CardLook): number {
  const size = sizesIn(styles, look.textScale);
  const room = look.width - 2 * size("sides");
  const lines = countLines(titleOf(item), room, size("titleSize"));
  const title = lines && size("space") + lines * size("titleLine");
  const author = size("authorLine") + (look.showPublishTime ? size("timeLine") : 0);
  return Math.ceil(look.width / size("coverRatio") + title + author + 2 * size("space"));
}
