/** A replacement in a text: at the position `at`, `come` takes the place of `gone`. */
export interface TextChange {
  readonly at: number;
  readonly gone: string;
  readonly come: string;
}

/**
 * Finds what has changed between two texts. If the new letter stands beside an equal one, `caret` tells which
 * of them is new.
 */
export function changeBetween(former: string, text: string, caret?: number): TextChange {
  const shorter = Math.min(former.length, text.length);
  let end = 0;
  if (caret !== undefined && former.endsWith(text.slice(caret))) end = text.length - caret;
  else while (end < shorter && former.at(-1 - end) === text.at(-1 - end)) end++;
  let at = 0;
  while (at < shorter - end && former[at] === text[at]) at++;
  // Two different emoji may share one of their two code units. The whole emoji then counts as changed.
  if (at > 0 && isFirstHalf(text, at - 1)) at--;
  if (end > 0 && isFirstHalf(text, text.length - end - 1)) end--;
  return {
    at,
    gone: former.slice(at, former.length - end),
    come: text.slice(at, text.length - end),
  };
}

const isFirstHalf = (text: string, place: number) => /[\ud800-\udbff]/.test(text[place] ?? "");

/** At most this many letters before a position serve to find it in a changed text. */
const LETTERS_BEFORE = 8;

/** Finds where a position of the former text lies in the changed one. */
export function placeIn(text: string, former: string, place: number): number {
  const { at, gone, come } = changeBetween(former, text);
  if (place <= at) return place;
  if (place >= at + gone.length) return place - gone.length + come.length;
  for (let length = Math.min(place - at, LETTERS_BEFORE); length > 0; length--) {
    const found = come.indexOf(former.slice(place - length, place));
    if (found >= 0) return at + found + length;
  }
  return at + come.length;
}
