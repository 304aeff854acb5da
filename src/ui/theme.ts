/** The seed colours that a person can choose from; the index is what the setting keeps. */
export const colorThemeTypes = [
  { label: "default1", color: "#f28291" },
  { label: "pink", color: "#e91e63" },
  { label: "red", color: "#f44336" },
  { label: "orange", color: "#ff9800" },
  { label: "amber", color: "#ffc107" },
  { label: "yellow", color: "#ffeb3b" },
  { label: "lime", color: "#cddc39" },
  { label: "lightgreen", color: "#8bc34a" },
  { label: "green", color: "#4caf50" },
  { label: "teal", color: "#009688" },
  { label: "cyan", color: "#00bcd4" },
  { label: "lightblue", color: "#03a9f4" },
  { label: "blue", color: "#2196f3" },
  { label: "indigo", color: "#3f51b5" },
  { label: "purple", color: "#9c27b0" },
  { label: "deeppurple", color: "#673ab7" },
  { label: "bluegrey", color: "#607d8b" },
  { label: "brown", color: "#795548" },
  { label: "grey", color: "#9e9e9e" },
] as const;

/** The setting keeps the index. */
export const themeTypes = ["light", "dark", "system"] as const;
export type ThemeType = (typeof themeTypes)[number];

const CTA_STOPS = [
  ["197 47 32", "0%"],
  ["207 68 54", "50%"],
  ["240 168 55", "100%"],
];

/** The gradient of the main buttons. `--primary-cta` holds it at full strength. */
export function primaryCtaWithOpacity(opacity: number): string {
  const alpha = Math.min(Math.max(opacity, 0), 1);
  const stops = CTA_STOPS.map(([colour, at]) => `rgb(${colour} / ${alpha}) ${at}`);
  return `linear-gradient(104.39deg, ${stops.join(", ")})`;
}
