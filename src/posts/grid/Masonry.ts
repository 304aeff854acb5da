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

/** Between the tiles, and beside them. */
export const GAP = 4;

export function columnsFor(width: number): number {
  return WIDTHS.find(({ below }) => width < below)?.columns ?? MOST_COLUMNS;
}

/**
 * Puts each block under the shortest column. As long as it is the same list, blocks stay in their
 * columns: what comes or goes above them moves none sideways.
 */
export class Masonry {
  private columns = 0;
  private columnOf = new Map<string, number>();

  arrange(blocks: readonly Block[], columns: number): { spots: readonly Spot[]; height: number } {
    const former = this.isSameList(blocks, columns) ? this.columnOf : new Map<string, number>();
    this.columns = columns;
    this.columnOf = new Map();

    const ends = Array.from({ length: columns }, () => 0);
    const spots = blocks.map(({ id, height }) => {
      const column = former.get(id) ?? ends.indexOf(Math.min(...ends));
      this.columnOf.set(id, column);
      const top = ends[column]!;
      ends[column] = top + height + GAP;
      return { column, top };
    });
    return { spots, height: Math.max(...ends) };
  }

  /** A refreshed list may have some posts in common with the former one. */
  private isSameList(blocks: readonly Block[], columns: number): boolean {
    const known = blocks.filter(({ id }) => this.columnOf.has(id)).length;
    return columns === this.columns && known > this.columnOf.size / 2;
  }
}
