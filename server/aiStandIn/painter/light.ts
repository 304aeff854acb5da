/*
 * Makes the light of one picture from an hour, a weather and dice. The hour, or on an overcast day
 * the weather, chooses a list of palettes, and the dice pick one of them. The density follows from
 * the weather alone, and the place of the light is drawn from ranges that depend on the hour. The
 * painters read the result for their colours and for the side that lies in shade.
 */
import type { Dice } from "../../media/Dice";

export type Hour = "dawn" | "day" | "dusk" | "night";
export type Weather = "clear" | "rain" | "snow" | "fog";

/** `sky` holds the sky's colours from the top down. */
export interface Light {
  readonly hour: Hour;
  readonly weather: Weather;
  readonly sky: readonly string[];
  readonly sun: string;
  readonly shade: string;
  readonly haze: string;
  /** How much the haze hides distant things. */
  readonly density: number;
  /** Where the light comes from, as shares of the picture's width and height. */
  readonly from: { readonly x: number; readonly y: number };
}

/**
 * These four colours are picked together as one set, so a sky doesn't meet the shade or haze of
 * another palette.
 */
type Palette = Pick<Light, "sky" | "sun" | "shade" | "haze">;

/**
 * Each list needs at least one palette, and each sky four colours: painters read `sky[1]` and
 * `sky[3]` without a check.
 */
const PALETTES: Record<Hour | "grey" | "white", readonly Palette[]> = {
  dawn: [
    {
      sky: ["#5f83ae", "#a9bccb", "#f2cfb8", "#ffe6bd"],
      sun: "#fff0d4",
      shade: "#8792b8",
      haze: "#ecccc0",
    },
    {
      sky: ["#7a78b4", "#d3a3bd", "#fbc8ae", "#ffe9c6"],
      sun: "#ffe9d0",
      shade: "#8f86b6",
      haze: "#eec3bd",
    },
    {
      sky: ["#4e8f9c", "#9cc9bf", "#eadfb5", "#fff0c4"],
      sun: "#fff3cf",
      shade: "#7f9bab",
      haze: "#d9dcc2",
    },
  ],
  day: [
    {
      sky: ["#2a7fc4", "#62b0e2", "#b5def0", "#eef6ea"],
      sun: "#fffbe9",
      shade: "#8fa9cf",
      haze: "#bcdcea",
    },
    {
      sky: ["#2f9bb5", "#7fcaca", "#cdebdf", "#fbf5dd"],
      sun: "#fffae0",
      shade: "#8bb0bb",
      haze: "#c6e3da",
    },
    {
      sky: ["#4a78c9", "#8fb1ea", "#d0dcf6", "#fdf0e4"],
      sun: "#fff7ea",
      shade: "#9ba3d0",
      haze: "#cdd7ef",
    },
  ],
  dusk: [
    {
      sky: ["#2d2c64", "#8d4c84", "#ee7c69", "#ffc678"],
      sun: "#ffd9a0",
      shade: "#6a5590",
      haze: "#e08a7d",
    },
    {
      sky: ["#1e3c63", "#6d6398", "#ee8e62", "#fbd877"],
      sun: "#ffdf9e",
      shade: "#566595",
      haze: "#dc9678",
    },
    {
      sky: ["#453a78", "#c25f83", "#f58a73", "#ffd592"],
      sun: "#ffd8ad",
      shade: "#785a96",
      haze: "#ee9c8c",
    },
    {
      sky: ["#173f4f", "#3f8383", "#e9a86c", "#fbe19a"],
      sun: "#ffe4a6",
      shade: "#4f7988",
      haze: "#cfa981",
    },
  ],
  night: [
    {
      sky: ["#070c28", "#122252", "#29447f", "#5676a8"],
      sun: "#9fb4ea",
      shade: "#2b3868",
      haze: "#34508a",
    },
    {
      sky: ["#0c1033", "#222c63", "#434f90", "#8584b8"],
      sun: "#b0aeea",
      shade: "#353a70",
      haze: "#4a5291",
    },
    {
      sky: ["#04151f", "#0b3241", "#1e5a64", "#62988e"],
      sun: "#9dcfc4",
      shade: "#1e4756",
      haze: "#2c6a70",
    },
  ],
  grey: [
    {
      sky: ["#4a5c6c", "#6f8492", "#9fb2b7", "#ccd5cf"],
      sun: "#dfe8e6",
      shade: "#7c8ea2",
      haze: "#a9babd",
    },
    {
      sky: ["#565a76", "#7d829b", "#b0b1bf", "#dcd4d0"],
      sun: "#e9e2e2",
      shade: "#8588a6",
      haze: "#b6b6c4",
    },
  ],
  white: [
    {
      sky: ["#8ba4b9", "#b3c6d3", "#dae4e9", "#f6f4ee"],
      sun: "#ffffff",
      shade: "#a3b3d0",
      haze: "#dbe4ec",
    },
    {
      sky: ["#9a9dc0", "#c3bfd6", "#e9dde2", "#fdf1e6"],
      sun: "#fffaf4",
      shade: "#aaa8d2",
      haze: "#e2dbe6",
    },
  ],
};

/**
 * Fog goes above 1, so this is a factor and not a share.
 */
const DENSITY: Record<Weather, number> = { clear: 0.75, rain: 0.95, snow: 0.9, fog: 1.25 };

export function lightAt(hour: Hour, weather: Weather, dice: Dice): Light {
  const overcast = { clear: undefined, rain: "grey", fog: "white", snow: "white" } as const;
  // Only a day changes its palette with the weather: a rainy day becomes "grey", a snowy or foggy
  // one "white", and a clear one falls back to "day". Rain at dusk keeps a dusk palette and shows
  // in the density alone.
  const name = hour === "day" ? (overcast[weather] ?? hour) : hour;
  // Ranges for `from.y`, counted from the top, so the light stands high by day and low at dusk.
  const height = { dawn: [0.3, 0.42], day: [0.12, 0.22], dusk: [0.34, 0.48], night: [0.14, 0.3] }[
    hour
  ];
  // The horizontal place skips the middle, from 0.42 to 0.58, so that tests such as `from.x < 0.5`
  // find a clear side.
  return {
    hour,
    weather,
    ...dice.pick(PALETTES[name]),
    density: DENSITY[weather],
    from: {
      x: dice.chance(0.5) ? dice.between(0.2, 0.42) : dice.between(0.58, 0.8),
      y: dice.between(height[0]!, height[1]!),
    },
  };
}
