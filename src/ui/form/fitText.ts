import { countCharacters } from "../format/countCharacters";
import { firstCharacters } from "../format/firstCharacters";
import type { TextChange } from "./textChange";

export interface TextLimits {
  /** As many characters as a reader would count. No more come in. */
  readonly limit?: number | undefined;
  readonly isOneLine?: boolean | undefined;
  /** Says why a text can't stand there. Then the former one stays. */
  readonly refusal?: ((text: string, former: string) => string | undefined) | undefined;
}

interface Fitting {
  readonly come: string;
  /** Why it is less than what came, for the person. */
  readonly problem?: string;
}

/** What may stand there of a text that comes into the former one. */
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

  // One from elsewhere may be longer.
  const room = Math.max(limit, countCharacters(former)) - countCharacters(before + after);
  const fitting = firstCharacters(plain, room);
  return fitting === plain ? { come: plain } : { come: fitting, problem: `最多${limit}个字` };
}
