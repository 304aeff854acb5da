/** Characters that are as wide as they are high. */
const SQUARE = /[\u3000-\u9fff\uff01-\uff5f]/g;
/** About the width of the narrowest letter, relative to the font size. */
const NARROWEST = 0.2;
/** The font size in pixels at which texts are measured. */
const SAMPLE = 100;

const measured = new Map<string, number>();
let context: CanvasRenderingContext2D | undefined;

/**
 * Estimates how many lines a text will take, at most two. `room` is the width of a line, and `size` that of a
 * Chinese character.
 */
export function countLines(text: string, room: number, size: number): number {
  if (text.length * size <= room) return text ? 1 : 0;
  const squares = text.match(SQUARE)?.length ?? 0;
  const narrowest = squares + (text.length - squares) * NARROWEST;
  return narrowest * size > room || widthOf(text) * size > room ? 2 : 1;
}

/** The width of a text at font size 1. */
function widthOf(text: string): number {
  let width = measured.get(text);
  if (width === undefined) {
    context ??= preparedContext();
    width = context.measureText(text).width / SAMPLE;
    measured.set(text, width);
  }
  return width;
}

function preparedContext(): CanvasRenderingContext2D {
  const prepared = document.createElement("canvas").getContext("2d")!;
  prepared.font = `500 ${SAMPLE}px ${getComputedStyle(document.body).fontFamily}`;
  return prepared;
}
