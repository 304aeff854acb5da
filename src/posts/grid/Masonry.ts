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

type Spots = ReadonlyMap<string, Spot>;

const NOWHERE: Spots = new Map();

/** Puts each new block, such as a card, under the shortest column. */
export class Masonry {
  private columns = 0;
  private spots = NOWHERE;
  /** How many blocks come before the lead, the one card that isn't a post, such as a campaign's. */
  private leadIndex = 0;

  arrange(blocks: readonly Block[], columns: number): { spots: readonly Spot[]; height: number } {
    const former = columns === this.columns ? this.spots : NOWHERE;
    let { spots, ends } = put(blocks, columns, former);
    if (Math.min(...ends) < Math.max(...ends) / 2)
      ({ spots, ends } = put(blocks, columns, NOWHERE));

    this.columns = columns;
    this.spots = new Map(blocks.map(({ id }, index) => [id, spots[index]!]));
    return { spots, height: Math.max(...ends) };
  }

  /** A lead that arrives later than the posts follows the visible cards. */
  placeLead(leadId: string, blocks: readonly Block[], sightEnd: number): number {
    const [first] = blocks;
    if (!first || !this.spots.has(first.id)) this.leadIndex = 0;
    else if (!this.spots.has(leadId))
      this.leadIndex = 1 + blocks.findLastIndex(({ id }) => this.topOf(id) < sightEnd);
    return this.leadIndex;
  }

  private topOf(id: string): number {
    return this.spots.get(id)?.top ?? Infinity;
  }
}

function put(blocks: readonly Block[], columns: number, former: Spots) {
  const ends = Array.from({ length: columns }, () => 0);
  let known = former;
  const spots = blocks.map(({ id, height }): Spot => {
    const spot = known.get(id);
    if (!spot) known = NOWHERE;
    const column = spot?.column ?? ends.indexOf(Math.min(...ends));
    const top = ends[column]!;
    ends[column] = top + height + GAP;
    return { column, top };
  });
  return { spots, ends };
}
