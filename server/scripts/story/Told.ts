import { patternOf } from "./patternOf";
import type { Moment } from "./tales";

/** What scenes say already. It searches each text for a moment only once, since scripts may be long. */
export class Told {
  readonly #texts = new Map<string, Map<string, boolean>>();

  constructor(texts: readonly string[]) {
    for (const text of texts) this.add(text);
  }

  add(text: string): void {
    this.#texts.set(text, new Map());
  }

  replace(former: string, text: string): void {
    this.#texts.delete(former);
    this.add(text);
  }

  /** By the longest of its lines. */
  has({ lines }: Moment): boolean {
    const [longest] = lines.map(({ words }) => words).toSorted((a, b) => b.length - a.length);
    if (longest === undefined) return false;
    const pattern = patternOf(longest);
    for (const [text, found] of this.#texts) {
      const isFound = found.get(longest) ?? pattern.test(text);
      found.set(longest, isFound);
      if (isFound) return true;
    }
    return false;
  }
}
