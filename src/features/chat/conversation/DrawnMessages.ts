import type { MessageBlock } from "./MessageBlock";

/** Until a block has been drawn once. */
const USUAL_ROW_PIXELS = 62;
/** How far from what shows messages are drawn, in heights of the screen. */
const DRAWN_AROUND = 1.5;

/** Which part of a conversation is drawn: what lies around the place that shows. */
export class DrawnMessages {
  readonly #heights = new Map<string, number>();

  measure(key: string, height: number): void {
    this.#heights.set(key, height);
  }

  /**
   * What each block is to take as an empty box, while the person reads so many pixels above the newest end.
   * Those that are to be drawn take what they need.
   */
  emptyHeights(distance: number, blocks: readonly MessageBlock[]): (number | undefined)[] {
    const reach = innerHeight * DRAWN_AROUND;
    const [from, to] = [distance - reach, distance + innerHeight + reach];

    let upperEdge = 0;
    const upwards = blocks.toReversed().map(({ key, messages }) => {
      const height = this.#heights.get(key) ?? messages.length * USUAL_ROW_PIXELS;
      const lowerEdge = upperEdge;
      upperEdge += height;
      return upperEdge < from || lowerEdge > to ? height : undefined;
    });
    return upwards.toReversed();
  }
}
