/*
 * Makes a 900 × 1200 PNG with a random background, a title and the start of the body below it.
 * `write` sets the font, has `linesOf` break the text by measured width, and returns the bottom
 * edge, from which the body's place follows. `linesOf` knows nothing of the canvas: its caller
 * decides through `fits` what a line can hold.
 */
import { now } from "../../../kernel/clock";
import { loadImage } from "../../../media/loadImage";
import { storedMedia } from "../../../media/storedMedia";
import { cover, naturalSize } from "../../../media/placement";

const WIDTH = 900;
const HEIGHT = 1200;
const BACKGROUNDS = 7;

/** These factors scale the measures below, which come from a design of 711 × 1164 pixels. */
const ACROSS = WIDTH / 711;
const DOWN = HEIGHT / 1164;
const LEFT = 87.75 * ACROSS;
/**
 * Twice `LEFT` plus `COLUMN` makes the design's full width (87.75 × 2 + 535.5 = 711), so the text
 * column is centred.
 */
const COLUMN = 535.5 * ACROSS;
const TITLE = { top: 234 * DOWN, size: 90 * ACROSS, leading: 1.35, weight: 600, lines: 2 };
const BODY = { size: 54 * ACROSS, leading: 1.4, weight: 400, lines: 5 };
const GAP = 60 * DOWN;
/** The cover has no room for more characters, so the rest isn't measured. */
const MOST_LETTERS = 400;

/** Draws the cover of an article without pictures. */
export async function drawCover(title: string, body: string): Promise<File> {
  const number = 1 + Math.floor(Math.random() * BACKGROUNDS);
  const address = storedMedia.houseFile(`front-images/long-article-bg${number}.png`);
  const paper = await loadImage(address).catch(() => {
    throw new Error("封面背景下载失败");
  });
  const canvas = new OffscreenCanvas(WIDTH, HEIGHT);
  const context = canvas.getContext("2d")!;
  const { width, height } = cover(naturalSize(paper), { width: WIDTH, height: HEIGHT });
  context.imageSmoothingQuality = "high";
  // A picture wider or taller than the canvas gets a negative offset and loses equal strips on
  // both sides: a width of 1000 starts at -50.
  context.drawImage(paper, (WIDTH - width) / 2, (HEIGHT - height) / 2, width, height);

  context.fillStyle = "#1c1c1f";
  const bottom = write(context, title, TITLE);
  context.fillStyle = "#6b6b70";
  // A one-line title ends at about 241 + 154 = 395, so the body starts near 457; a second line
  // moves it down by 154.
  write(context, body.slice(0, MOST_LETTERS), { ...BODY, top: bottom + GAP });
  const content = await canvas.convertToBlob({ type: "image/png" });
  return new File([content], `long_article_cover_${now()}.png`, { type: "image/png" });
}

function write(
  context: OffscreenCanvasRenderingContext2D,
  text: string,
  { top, size, leading, weight, lines: most }: typeof TITLE,
): number {
  context.font = `${weight} ${size}px ${getComputedStyle(document.body).fontFamily}`;
  context.textBaseline = "middle";
  // Measuring depends on the font set above, so that must come first.
  const lines = linesOf(text, most, (line) => context.measureText(line).width <= COLUMN);
  const height = size * leading;
  lines.forEach((line, index) => context.fillText(line, LEFT, top + height * (index + 0.5)));
  return top + height * lines.length;
}

const words = new Intl.Segmenter("zh", { granularity: "word" });
const letters = new Intl.Segmenter("zh", { granularity: "grapheme" });
/**
 * Words that start with such punctuation are joined to the piece before them, so that a line
 * doesn't begin with a comma or full stop.
 */
const CLOSING = /^[\p{Pe}\p{Pf}\p{Po}]/u;
const DOTS = "...";

type Fits = (line: string) => boolean;

export function linesOf(text: string, most: number, fits: Fits): string[] {
  const lines = [""];
  for (const piece of piecesOf(text, fits)) {
    const line = lines.at(-1)!;
    // An empty line takes a piece without a test, so a character wider than the line can't block
    // progress. Trailing spaces don't count towards the width.
    if (piece !== "\n" && (line === "" || fits((line + piece).trimEnd()))) {
      lines[lines.length - 1] = line + piece;
      continue;
    }
    if (lines.length === most) return [...lines.slice(0, -1), dotted(line, fits)];
    lines.push(piece.trimStart());
  }
  return lines;
}

/** A word too long for a line is split into characters. */
function piecesOf(text: string, fits: Fits): string[] {
  const pieces: string[] = [];
  for (const word of partsBy(words, text)) {
    const last = pieces.at(-1);
    if (last && last !== "\n" && CLOSING.test(word)) pieces[pieces.length - 1] += word;
    else pieces.push(word);
  }
  return pieces.flatMap((piece) => (fits(piece) ? piece : partsBy(letters, piece)));
}

function dotted(line: string, fits: Fits): string {
  const kept = partsBy(letters, line.trimEnd());
  // Characters go one by one until the dots fit too: with six places, "七八九十一二" becomes "七八九...".
  // If nothing fits, the dots remain alone.
  while (kept.length > 0 && !fits(kept.join("") + DOTS)) kept.pop();
  return kept.join("") + DOTS;
}

const partsBy = (segmenter: Intl.Segmenter, text: string) =>
  Array.from(segmenter.segment(text), ({ segment }) => segment);
