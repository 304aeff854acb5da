import { patternOf } from "./patternOf";
import type { Moment } from "./tales";

/**
 * The texts of a script's scenes, which tell whether a ready-made scene was used already. Scripts may be
 * long, so each text is searched only once for the same scene.
 */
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

  /**
   * Whether a ready-made scene was used, judged by its longest line. With an `event`, only texts that
   * mention it count.
   */
  has({ lines }: Moment, event = ""): boolean {
    const [longest] = lines.map(({ words }) => words).toSorted((a, b) => b.length - a.length);
    if (longest === undefined) return false;
    const pattern = patternOf(longest);
    for (const [text, found] of this.#texts) {
      if (!text.includes(event)) continue;
      const isFound = found.get(longest) ?? pattern.test(text);
      found.set(longest, isFound);
      if (isFound) return true;
    }
    return false;
  }
}
