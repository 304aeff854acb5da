import { countCharacters } from "../format/countCharacters";
import { firstCharacters } from "../format/firstCharacters";
import type { TextChange } from "./textChange";

export interface TextLimits {
  /** The number of characters allowed, as a reader counts them. No more can be typed. */
  readonly limit?: number | undefined;
  readonly isOneLine?: boolean | undefined;
  /** Gives the reason why a text isn't allowed. The field then keeps its former text. */
  readonly refusal?: ((text: string, former: string) => string | undefined) | undefined;
}

interface Fitting {
  readonly come: string;
  /** Why the text was shortened or refused, as a message for the user. */
  readonly problem?: string;
}

/**
 * Gives the allowed part of a typed or pasted text. If the text is refused, gives back what it would replace.
 */
export function fitText(
  former: string,
  { at, gone, come }: TextChange,
  { isOneLine, limit = Infinity, refusal }: TextLimits,
): Fitting {
  if (!come) return { come };
  const [before, after] = [former.slice(0, at), former.slice(at + gone.length)];
  const plain = isOneLine ? come.replace(/[\r\n]/g, "") : come;
  const problem = refusal?.(before + plain + after, former);
  if (problem) return { come: gone, problem };
  if (before.length + plain.length + after.length <= limit) return { come: plain };

  // A text that the app has set may already be longer than the limit.
  const room = Math.max(limit, countCharacters(former)) - countCharacters(before + after);
  const fitting = firstCharacters(plain, room);
  return fitting === plain ? { come: plain } : { come: fitting, problem: `最多${limit}个字` };
}
