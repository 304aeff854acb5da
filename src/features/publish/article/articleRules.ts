/** A part of an article as the editor stores it: text, or a picture by its address or name. */
export interface Insert {
  readonly insert: string | { readonly image: string };
}

/** One step of a change to a text, starting where the step before it ended. */
interface Step {
  readonly retain?: number;
  readonly insert?: string;
}

interface Place {
  readonly index: number;
  readonly length: number;
}

/** The character that `asText` writes for a picture. */
export const PICTURE = "\uFFFC";

/** Characters that don't count toward the length. Ordinary spaces do. */
const UNSEEN = /[\n\u200b\u00a0]/g;

/** Matches a path or, in earlier drafts, a `data:` URL. */
export const isOnPhone = (address: string): boolean => /^(\/|data:)/.test(address);

export function picturesIn(parts: readonly Insert[]): string[] {
  return parts.flatMap(({ insert }) => (typeof insert === "string" ? [] : insert.image.trim()));
}

/**
 * Returns an article as plain text, with one character for each picture, so that positions match the
 * editor's.
 */
export function asText(parts: readonly Insert[]): string {
  return parts.map(({ insert }) => (typeof insert === "string" ? insert : PICTURE)).join("");
}

export const seenIn = (text: string): string => text.replace(UNSEEN, "");

/** Shortens a selection, so that deleting it leaves the line breaks that pictures beside it need. */
export function sparingLines(text: string, { index, length }: Place): Place {
  const isAfterPicture = length > 0 && text[index - 1] === PICTURE && text[index] === "\n";
  const start = isAfterPicture ? index + 1 : index;
  const end = index + length;
  const isBeforePicture = end > start && text[end] === PICTURE && text[end - 1] === "\n";
  return { index: start, length: end - start - (isBeforePicture ? 1 : 0) };
}

/**
 * Returns the change that gives each picture a line of its own, and a line to write in above and below. Empty
 * if no line is missing.
 */
export function missingLines(text: string): Step[] {
  const texts = text.split(PICTURE);
  const change: Step[] = [];
  let isComplete = true;
  const breakLine = (count: number) => {
    if (count === 0) return;
    change.push({ insert: "\n".repeat(count) });
    isComplete = false;
  };

  texts.forEach((between, index) => {
    const isBelow = index > 0;
    const isAbove = index < texts.length - 1;
    const after = isAbove && !between.endsWith("\n") ? 1 : 0;
    const before = isBelow && !between.startsWith("\n") ? 1 : 0;
    const isTooShort = isBelow && before + between.length + after < 2;
    breakLine(before + (isTooShort ? 1 : 0));
    if (between) change.push({ retain: between.length });
    breakLine(after);
    if (isAbove) change.push({ retain: 1 });
  });
  return isComplete ? [] : change;
}

/**
 * Writes an article as a post's description, with the address of each uploaded picture on a line of its own.
 * `readArticle` reads it.
 */
export function writeArticle(parts: readonly Insert[]): string {
  let text = "";
  parts.forEach(({ insert }, index) => {
    if (typeof insert !== "string") {
      if (isOnPhone(insert.image)) return;
      const isOnOwnLine = text === "" || text.endsWith("\n");
      text += `${isOnOwnLine ? "" : "\n"}${insert.image.trim()}\n`;
      return;
    }
    const isBesidePicture = [parts[index - 1], parts[index + 1]].some(isPicture);
    // Empty lines between pictures are there for the caret.
    if (insert.trim() || !isBesidePicture) text += insert.replace(/[\u200b\u00a0]/g, "");
  });
  return text.trim();
}

const isPicture = (part: Insert | undefined) =>
  part !== undefined && typeof part.insert !== "string";

const PICTURE_ADDRESS = /^https?:\/\/\S+\.(jpe?g|png|webp|gif|bmp|heic)(\?\S*)?$/i;

/** Reads the parts of an article from a description, for drafts without stored parts. */
export function partsOf(description: string): Insert[] {
  return description.split("\n").flatMap((line): Insert[] => {
    const address = line.trim();
    if (!PICTURE_ADDRESS.test(address)) return [{ insert: `${line}\n` }];
    return [{ insert: { image: address } }, { insert: "\n" }];
  });
}
