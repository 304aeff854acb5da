/**
 * Gives two lengths of vibration, and does nothing in browsers without `navigator.vibrate`.
 */
const LIGHT_MS = 10;
const MEDIUM_MS = 20;

const vibrate = (milliseconds: number) => void navigator.vibrate?.(milliseconds);

export const haptics = {
  light: () => vibrate(LIGHT_MS),
  medium: () => vibrate(MEDIUM_MS),
};
