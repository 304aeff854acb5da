const UNITS = [
  { from: 1e12, size: 1e12, label: "tw" },
  // Slightly below 1亿, since 9999.5w is rounded up to 1亿.
  { from: 99_995_000, size: 1e8, label: "亿" },
  { from: 1e4, size: 1e4, label: "w" },
];

const LONGEST = 4;

/** A count in at most four digits and a unit: 9999, 1.2w, 9999w, 1亿. */
export function formatCount(count: number): string {
  const unit = UNITS.find(({ from }) => count >= from);
  if (!unit) return String(Math.max(count, 0));

  const value = count / unit.size;
  const precise = value.toFixed(1).replace(/\.0$/, "");
  const fits = precise.replace(".", "").length <= LONGEST;
  return `${fits ? precise : Math.floor(value)}${unit.label}`;
}
