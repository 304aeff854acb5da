interface Block {
  readonly id: string;
  readonly height: number;
}

interface Spot {
  readonly column: number;
  readonly top: number;
}

const WIDTHS = [
  { below: 600, columns: 2 },
  { below: 900, columns: 3 },
];
const MOST_COLUMNS = 4;

/** The space between the tiles and beside them, in pixels. */
export const GAP = 4;

export function columnsFor(width: number): number {
  return WIDTHS.find(({ below }) => width < below)?.columns ?? MOST_COLUMNS;
}

/** Puts each block, such as a card, under the shortest column. */
export class Masonry {
  private tops: ReadonlyMap<string, number> = new Map();
  /** How many blocks come before the lead, the one card that isn't a post, such as a campaign's. */
  private leadIndex = 0;

  arrange(blocks: readonly Block[], columns: number): { spots: readonly Spot[]; height: number } {
    const ends = Array.from({ length: columns }, () => 0);
    const spots = blocks.map(({ height }): Spot => {
      const top = Math.min(...ends);
      const column = ends.indexOf(top);
      ends[column] = top + height + GAP;
      return { column, top };
    });
    this.tops = new Map(blocks.map(({ id }, index) => [id, spots[index]!.top]));
    return { spots, height: Math.max(...ends) };
  }

  /** A lead that arrives later than the posts follows the visible cards. */
  placeLead(leadId: string, blocks: readonly Block[], sightEnd: number): number {
    const [first] = blocks;
    if (!first || !this.tops.has(first.id)) this.leadIndex = 0;
    else if (!this.tops.has(leadId))
      this.leadIndex =
        1 + blocks.findLastIndex(({ id }) => (this.tops.get(id) ?? Infinity) < sightEnd);
    return this.leadIndex;
  }
}
