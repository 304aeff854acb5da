/*
 * Remembers texts and tells whether a ready-made scene already occurs in one of them. Each text
 * keeps its own answers by line, so the same pattern isn't run on it twice; adding the text again
 * or removing it discards them.
 */
import { patternOf } from "./patternOf";
import type { Moment } from "./tales";

/** Recognises a ready-made scene in a text by the scene's longest line. */
export class Told {
  readonly #texts = new Map<string, Map<string, boolean>>();

  constructor(texts: readonly string[]) {
    for (const text of texts) this.add(text);
  }

  add(text: string): void {
    this.#texts.set(text, new Map());
  }

  remove(text: string): void {
    this.#texts.delete(text);
  }

  has({ lines }: Moment, event = ""): boolean {
    const [longest] = lines.map(({ words }) => words).toSorted((a, b) => b.length - a.length);
    if (longest === undefined) return false;
    const pattern = patternOf(longest);
    for (const [text, found] of this.#texts) {
      // Texts that don't mention the event are passed over.
      if (!text.includes(event)) continue;
      const isFound = found.get(longest) ?? pattern.test(text);
      found.set(longest, isFound);
      if (isFound) return true;
    }
    return false;
  }
}
