type Cases = Record<string, string> & { other: string };

/** A message that depends on a key; a key without a text of its own takes "other". */
export function select(cases: Cases) {
  return (key: string): string => cases[key] ?? cases.other;
}
