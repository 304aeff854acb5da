/*
 * Gives names for display, with a general one in place of a blank name.
 */
import { firstCharacters } from "./firstCharacters";

const ANONYMOUS = "匿名用户";
const SHOWN_WHOLE = 8;

export const UsernameDisplay = {
  toFriendlyUsername(name: string): string {
    return name.trim() || ANONYMOUS;
  },

  toShortUsername(name: string): string {
    const friendly = UsernameDisplay.toFriendlyUsername(name);
    const isShort = firstCharacters(friendly, SHOWN_WHOLE) === friendly;
    // Leaves room for the dots: eight characters stay whole, but nine become seven and "...".
    return isShort ? friendly : `${firstCharacters(friendly, SHOWN_WHOLE - 1)}...`;
  },
};
