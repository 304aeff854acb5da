/**
 * Picks a text by key, or `other` if there is none.
 */
type Cases = Record<string, string> & { other: string };

export function select(cases: Cases) {
  return (key: string): string => cases[key] ?? cases.other;
}
