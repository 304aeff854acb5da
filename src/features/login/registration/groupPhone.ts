/**
 * Groups digits as 3-4-4; 1380013 gives "138 0013", without a trailing space.
 */
export function groupPhone(digits: string): string {
  return [digits.slice(0, 3), digits.slice(3, 7), digits.slice(7)].filter(Boolean).join(" ");
}
