/**
 * Turns numbers, points and colours into pieces of SVG text that the scenes join into a picture.
 * The shape functions pass their coordinates through `n` to keep the text short, and `times` joins
 * repeated pieces in order, so later ones are painted over earlier ones.
 */
export interface Size {
  width: number;
  height: number;
}

export type Point = readonly [x: number, y: number];

/**
 * Keeps one decimal at most, so 12.345 becomes "12.3" and 7 stays "7".
 */
export const n = (value: number): string => String(Math.round(value * 10) / 10);

/**
 * Rounds the count, with halves going up, so 7.5 draws 8 pieces. A negative count draws none.
 */
export const times = (count: number, draw: (index: number) => string): string =>
  Array.from({ length: Math.max(0, Math.round(count)) }, (_, index) => draw(index)).join("");

/**
 * Spaces the colours evenly from top to bottom, so three get the offsets 0, 0.5 and 1. It needs at
 * least two, since a single one would divide 0 by 0.
 */
export function gradient(id: string, colours: readonly string[]): string {
  const stops = colours.map(
    (colour, index) => `<stop offset="${n(index / (colours.length - 1))}" stop-color="${colour}"/>`,
  );
  return `<linearGradient id="${id}" x2="0" y2="1">${stops.join("")}</linearGradient>`;
}

/**
 * The opacity does not go through `n`, which would turn 0.55 into 0.6.
 */
export function circle([x, y]: Point, radius: number, fill: string, opacity = 1): string {
  return `<circle cx="${n(x)}" cy="${n(y)}" r="${n(radius)}" fill="${fill}" opacity="${opacity}"/>`;
}

export function box([x, y]: Point, { width, height }: Size, fill: string, opacity = 1): string {
  return `<rect x="${n(x)}" y="${n(y)}" width="${n(width)}" height="${n(height)}" fill="${fill}" opacity="${opacity}"/>`;
}

/** A smooth line that follows the points, filled down to `bottom`. */
export function ground(points: readonly Point[], bottom: number, fill: string): string {
  const [first, ...rest] = points as [Point, ...Point[]];
  // Each inner point only pulls the curve, which ends halfway to the next point, so the pieces
  // join without corners. The points 0,0 then 10,10 then 20,0 give "Q10 10 15 5" and "L20 0". At
  // least two points are needed.
  const curves = rest.slice(0, -1).map(([x, y], index) => {
    const [nextX, nextY] = rest[index + 1]!;
    return `Q${n(x)} ${n(y)} ${n((x + nextX) / 2)} ${n((y + nextY) / 2)}`;
  });
  const [lastX, lastY] = rest.at(-1)!;
  const line = `M${n(first[0])} ${n(first[1])}${curves.join("")}L${n(lastX)} ${n(lastY)}`;
  return `<path d="${line}V${n(bottom)}H${n(first[0])}Z" fill="${fill}"/>`;
}

/** The colour at `share` of the way from one to the other, both as "#rrggbb". */
export function mix(from: string, to: string, share: number): string {
  const channels = [1, 3, 5].map((start) => {
    const [a, b] = [from, to].map((colour) => parseInt(colour.slice(start, start + 2), 16));
    // From e9 to ff at 0.35, 233 + 22 * 0.35 rounds to 241, which is f1. The padding keeps two
    // digits for values below 16.
    return Math.round(a! + (b! - a!) * share)
      .toString(16)
      .padStart(2, "0");
  });
  return `#${channels.join("")}`;
}
