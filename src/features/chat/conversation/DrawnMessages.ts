import type { MessageBlock } from "./MessageBlock";

/** The assumed height of a message that was never drawn. */
const USUAL_ROW_PIXELS = 62;
/** How far from the visible part messages are drawn, in heights of the screen. */
const DRAWN_AROUND = 1.5;

export class DrawnMessages {
  readonly #heights = new Map<string, number>();

  measure(key: string, height: number): void {
    this.#heights.set(key, height);
  }

  /**
   * Returns the height of each block's empty box, or undefined for blocks that are drawn. `distance` is how
   * far the person has scrolled up from the newest message, in pixels.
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
