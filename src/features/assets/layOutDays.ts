/*
 * Computes the pixel positions of a scrolling grid of works, grouped by day. `byDay` sorts the
 * works into days, newest first, and `layOutDays` walks through these once, moving `top` down past
 * each heading and its rows. The final `top` is the height of the whole grid.
 */
import type { UserAsset } from "../../api/assets";
import { formatDateTime } from "../../ui/format/formatDateTime";

/** The place of a day's heading or of a work, in pixels. Headings have no `item`. */
export interface AssetTile {
  readonly id: string;
  readonly item?: UserAsset;
  readonly left: number;
  readonly top: number;
  readonly width: number;
  readonly height: number;
}

const GAP = 5;
/** The greatest width of a work in pixels. */
const WIDEST = 180;
const FEWEST_COLUMNS = 3;

export function layOutDays(
  assets: readonly UserAsset[],
  screenWidth: number,
  headingHeight: number,
) {
  // Rounding up keeps a work below WIDEST: a width of 390 gives 3 columns, and 1000 gives 6.
  const columns = Math.max(FEWEST_COLUMNS, Math.ceil(screenWidth / WIDEST));
  // There is a gap on both outer sides too, so 3 columns have 4 gaps: (390 - 20) / 3 is about
  // 123.3.
  const side = (screenWidth - (columns + 1) * GAP) / columns;
  const tiles: AssetTile[] = [];
  let top = 0;

  for (const [day, made] of byDay(assets)) {
    tiles.push({ id: day, left: 0, top, width: screenWidth, height: headingHeight });
    top += headingHeight;
    for (const [index, item] of made.entries()) {
      const left = GAP + (index % columns) * (side + GAP);
      const row = Math.floor(index / columns);
      tiles.push({
        id: item.id,
        item,
        left,
        top: top + row * (side + GAP),
        width: side,
        height: side,
      });
    }
    // A partly filled row counts in full: 4 works in 3 columns take 2 rows.
    top += Math.ceil(made.length / columns) * (side + GAP);
  }
  return { tiles, height: top };
}

function byDay(assets: readonly UserAsset[]): [string, UserAsset[]][] {
  const days = new Map<string, UserAsset[]>();
  for (const asset of assets) {
    const day = formatDateTime(asset.createdAt).split(" ")[0]!;
    const made = days.get(day);
    if (made) made.push(asset);
    else days.set(day, [asset]);
  }
  // Days are compared as text, which works because they read year, month, day. Map keys are
  // distinct, so no tie can occur.
  return [...days].toSorted(([one], [other]) => (one < other ? 1 : -1));
}
