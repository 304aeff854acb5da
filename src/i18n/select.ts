type Cases = Record<string, string> & { other: string };

/** Makes a message that depends on a key. Keys without a text of their own get the one for "other". */
export function select(cases: Cases) {
  return (key: string): string => cases[key] ?? cases.other;
}
