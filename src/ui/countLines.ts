/** Signs as wide as they are high; no sign is wider. */
const SQUARE = /[\u3000-\u9fff\uff01-\uff5f]/g;
/** The narrowest letter's width, as a part of its height. */
const NARROWEST = 0.2;
/** The size in pixels at which letters are measured. */
const SAMPLE = 100;

const measured = new Map<string, number>();
let context: CanvasRenderingContext2D | undefined;

/**
 * How many lines a text takes, known before it is drawn. `room` and `size` are in the same unit. Measures
 * only what can't be told from the letters: the browser's first measuring takes long.
 */
export function countLines(text: string, room: number, size: number, most = 2): number {
  if (text.length * size <= room) return text ? 1 : 0;
  const squares = text.match(SQUARE)?.length ?? 0;
  const narrowest = squares + (text.length - squares) * NARROWEST;
  if (narrowest * size > room * (most - 1)) return most;
  return Math.min(Math.ceil((widthOf(text) * size) / room), most);
}

/** For letters one high. */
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
