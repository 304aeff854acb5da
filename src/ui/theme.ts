/** The setting `customColor` stores the index, so the order must not change. */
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

/** The setting `themeMode` stores the index, so the order must not change. */
export const themeTypes = ["light", "dark", "system"] as const;
export type ThemeType = (typeof themeTypes)[number];
