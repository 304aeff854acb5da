const LIGHT_MS = 10;
const MEDIUM_MS = 20;

/** Browsers without it, and people who have not touched the page yet, feel nothing. */
const vibrate = (milliseconds: number) => void navigator.vibrate?.(milliseconds);

/** Short taps under the finger. */
export const haptics = {
  light: () => vibrate(LIGHT_MS),
  medium: () => vibrate(MEDIUM_MS),
};
