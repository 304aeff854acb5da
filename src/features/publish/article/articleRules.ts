/** A part of an article as the editor has it: words, or the address of a picture. */
export interface Insert {
  readonly insert: string | { readonly image: string };
}

/** A step of a change, counted from where the former one ended. */
interface Step {
  readonly retain?: number;
  readonly insert?: string;
}

interface Place {
  readonly index: number;
  readonly length: number;
}

/** Stands for a picture wherever an article is looked at as a text. */
export const PICTURE = "\uFFFC";

/** Not seen, and so not counted. */
const UNSEEN = /[\n\u200b\u00a0]/g;

/**
 * Whether a picture isn't in the storage yet: its address is the path of a file or, in earlier drafts, its
 * content.
 */
export const isOnPhone = (address: string): boolean => /^(\/|data:)/.test(address);

export function picturesIn(parts: readonly Insert[]): string[] {
  return parts.flatMap(({ insert }) => (typeof insert === "string" ? [] : insert.image.trim()));
}

/** The article with one sign for each picture, so that places in it are the editor's own. */
export function asText(parts: readonly Insert[]): string {
  return parts.map(({ insert }) => (typeof insert === "string" ? insert : PICTURE)).join("");
}

/** What counts against the limit: all that is seen, a picture as one. */
export const seenIn = (text: string): string => text.replace(UNSEEN, "");

/** The part of a selection that may go, or be written over, without the lines that pictures beside it need. */
export function sparingLines(text: string, { index, length }: Place): Place {
  const isAfterPicture = length > 0 && text[index - 1] === PICTURE && text[index] === "\n";
  const start = isAfterPicture ? index + 1 : index;
  const end = index + length;
  const isBeforePicture = end > start && text[end] === PICTURE && text[end - 1] === "\n";
  return { index: start, length: end - start - (isBeforePicture ? 1 : 0) };
}

/** The change that gives each picture a line of its own, one above it and one below. Empty if all is well. */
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

/** The article as a post's description, which `readArticle` reads: the address of each picture is a line. */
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
    // Empty lines there only make room for the caret.
    if (insert.trim() || !isBesidePicture) text += insert.replace(/[\u200b\u00a0]/g, "");
  });
  return text.trim();
}

const isPicture = (part: Insert | undefined) =>
  part !== undefined && typeof part.insert !== "string";

const PICTURE_ADDRESS = /^https?:\/\/\S+\.(jpe?g|png|webp|gif|bmp|heic)(\?\S*)?$/i;

/** Back from a description, for a draft that has nothing else. */
export function partsOf(description: string): Insert[] {
  return description.split("\n").flatMap((line): Insert[] => {
    const address = line.trim();
    if (!PICTURE_ADDRESS.test(address)) return [{ insert: `${line}\n` }];
    return [{ insert: { image: address } }, { insert: "\n" }];
  });
}
