/*
 * Holds the choices of the video form and reads earlier parameters, of unknown shape, into them.
 * `readPrefill` looks up several names for each setting and matches what it finds with an entry of
 * the lists here. A setting without a match keeps its former value, so the result holds nothing
 * from the parameters that the form can't show.
 */
import { findText } from "../../../api/findDeep";

export interface VideoSettings {
  /** In seconds. */
  readonly duration: number;
  readonly resolution: string;
  readonly ratio: string;
}

/**
 * Eleven choices, from 2 to 12 seconds.
 */
export const DURATIONS = Array.from({ length: 11 }, (_, index) => index + 2).map((value) => ({
  value,
  label: `${value}秒`,
}));

export const RESOLUTIONS = [
  { value: "480p", label: "480p", size: "854x480" },
  { value: "720p", label: "720p", size: "1280x720" },
  { value: "1080p", label: "1080p", size: "1920x1080" },
];

export const RATIOS = [
  { value: "16:9", label: "16:9 (横屏)", shape: 16 / 9 },
  { value: "9:16", label: "9:16 (竖屏)", shape: 9 / 16 },
  { value: "1:1", label: "1:1 (正方形)", shape: 1 },
  { value: "4:3", label: "4:3 (经典)", shape: 4 / 3 },
  { value: "3:4", label: "3:4 (竖屏)", shape: 3 / 4 },
];

/** A ratio given as a number may be rounded. */
const SHAPE_TOLERANCE = 0.03;

export function readPrefill(params: unknown, was: VideoSettings) {
  const text = (...names: string[]) => findText(params, ...names);
  // A missing text becomes NaN, which equals no choice, so the former duration stays.
  const seconds = Number(text("video_duration", "duration", "vd"));
  const width = Number(text("width", "video_width", "w"));
  const height = Number(text("height", "video_height", "h"));

  const duration = DURATIONS.find(({ value }) => value === seconds);
  const resolution =
    resolutionNamed(text("video_resolution", "resolution", "rs")) ?? resolutionOf(width, height);
  // From the most explicit to the least: a name, a rounded number, then the sides. 1080 by 1920
  // gives exactly 0.5625, which is 9:16.
  const ratio =
    ratioNamed(text("video_ratio", "ratio", "aspect_ratio", "ar")) ??
    ratioNear(Number(text("aspectratio", "aspect_ratio_numeric"))) ??
    RATIOS.find(({ shape }) => shape === width / height);

  const settings: VideoSettings = {
    duration: duration?.value ?? was.duration,
    resolution: resolution?.value ?? was.resolution,
    ratio: ratio?.value ?? was.ratio,
  };
  return { prompt: text("prompt", "text", "input_text"), settings };
}

function resolutionNamed(text = "") {
  const name = text.trim().toLowerCase();
  return RESOLUTIONS.find(({ value, size }) => name === value || name.includes(size));
}

/**
 * Accepts the sides in either order, since the sizes are listed for landscape.
 */
const resolutionOf = (width: number, height: number) =>
  RESOLUTIONS.find(({ size }) => size === `${width}x${height}` || size === `${height}x${width}`);

const ratioNamed = (text: string | undefined) =>
  RATIOS.find(({ label }) => text !== undefined && label.includes(text.trim()));

/**
 * 1.78 is within 0.03 of 16 / 9. The shapes lie further apart than twice the tolerance, so at most
 * one matches.
 */
const ratioNear = (number: number) =>
  RATIOS.find(({ shape }) => Math.abs(shape - number) <= SHAPE_TOLERANCE);
