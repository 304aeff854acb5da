import type { CardFace } from "./CardFace";
import { titleOf } from "./titleOf";

export interface CardLook {
  /** Of the whole card, in pixels. */
  readonly width: number;
  /** How much larger than usual the person wants texts. */
  readonly textScale: number;
  readonly showPublishTime: boolean;
}

/** These numbers are those of `WaterfallCard.module.css`. */
const COVER_RATIO = 3 / 4;
const PADDING = { x: 8, y: 6 };
const TITLE = { size: 14, lineHeight: 1.3, longest: 2, gap: 6 };
const AVATAR = 20;
const NAME = 16.5;
const TIME = { height: 12, gap: 2 };

/** Signs as wide as they are high; no sign is wider. */
const SQUARE = /[\u3000-\u9fff\uff01-\uff5f]/g;
/** Of the height. */
const NARROWEST = 0.2;

const measured = new Map<string, number>();
let context: CanvasRenderingContext2D | undefined;

/** How high a card is, known before it is drawn. */
export function cardHeight(item: CardFace, look: CardLook): number {
  const { width, textScale, showPublishTime } = look;
  const lines = linesOf(titleOf(item), (width - 2 * PADDING.x) / textScale);
  const title = lines && lines * TITLE.size * TITLE.lineHeight * textScale + TITLE.gap;
  const time = showPublishTime ? TIME.height * textScale + TIME.gap : 0;
  const author = Math.max(AVATAR, NAME * textScale + time);
  return Math.ceil(width / COVER_RATIO + 2 * PADDING.y + title + author);
}

/** Measures only what can't be told from the letters: the browser's first measuring takes long. */
function linesOf(title: string, room: number): number {
  if (!title) return 0;
  const squares = title.match(SQUARE)?.length ?? 0;
  const others = title.length - squares;
  if (title.length * TITLE.size <= room) return 1;
  if ((squares + others * NARROWEST) * TITLE.size > room) return TITLE.longest;
  return Math.min(Math.ceil(widthOf(title) / room), TITLE.longest);
}

/** In pixels, at the usual size. */
function widthOf(text: string): number {
  let width = measured.get(text);
  if (width === undefined) {
    context ??= preparedContext();
    width = context.measureText(text).width;
    measured.set(text, width);
  }
  return width;
}

function preparedContext(): CanvasRenderingContext2D {
  const prepared = document.createElement("canvas").getContext("2d")!;
  prepared.font = `500 ${TITLE.size}px ${getComputedStyle(document.body).fontFamily}`;
  return prepared;
}
