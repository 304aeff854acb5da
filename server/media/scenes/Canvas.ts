import type { Dice } from "../Dice";
import { circle, type Point, type Size, times } from "../svg";

export interface Canvas extends Size {
  readonly dice: Dice;
}

/** Defines a gradient of light that fades outwards, to fill circles with. */
export function halo(id: string, colour: string): string {
  return (
    `<radialGradient id="${id}"><stop stop-color="${colour}" stop-opacity=".9"/>` +
    `<stop offset=".35" stop-color="${colour}" stop-opacity=".35"/>` +
    `<stop offset="1" stop-color="${colour}" stop-opacity="0"/></radialGradient>`
  );
}

export function stars({ dice, width, height }: Canvas, colour: string, count = 60): string {
  return times(count, () => {
    const spot: Point = [dice.between(0, width), dice.between(0, height * 0.6)];
    return circle(spot, dice.between(0.4, 1.5), colour, dice.between(0.3, 0.9));
  });
}

/** The points of a rolling line that reaches beyond both edges, for `ground`. */
export function rollingLine(dice: Dice, width: number, level: number, swing: number): Point[] {
  const steps = Math.max(5, Math.round(width / 90));
  return Array.from({ length: steps + 3 }, (_, index) => [
    ((index - 1) / steps) * width,
    level + dice.between(-swing, swing),
  ]);
}
