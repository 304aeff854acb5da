import type { MessageBlock } from "./MessageBlock";

/** Until a block has been drawn once. */
const USUAL_ROW_PIXELS = 62;
/** How far from what shows messages are drawn, in heights of the screen. */
const DRAWN_AROUND = 1.5;

/** The part of a conversation around what shows; the rest is as much empty room as it took when it was drawn. */
export class DrawnMessages {
  readonly #heights = new Map<string, number>();

  measure(key: string, height: number): void {
    this.#heights.set(key, height);
  }

  /** What to draw while the person reads so many pixels above the newest end. */
  at(distance: number, blocks: readonly MessageBlock[]) {
    const reach = innerHeight * DRAWN_AROUND;
    const [from, to] = [distance - reach, distance + innerHeight + reach];

    const drawn: MessageBlock[] = [];
    let [above, below, upperEdge] = [0, 0, 0];
    for (const block of blocks.toReversed()) {
      const height = this.#heights.get(block.key) ?? block.messages.length * USUAL_ROW_PIXELS;
      const lowerEdge = upperEdge;
      upperEdge += height;
      if (upperEdge < from) below += height;
      else if (lowerEdge > to) above += height;
      else drawn.unshift(block);
    }
    return { above, drawn, below };
  }
}
