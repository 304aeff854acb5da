const LIGHT_MS = 10;
const MEDIUM_MS = 20;

/** Does nothing in browsers that can't vibrate, and before the person has touched the page. */
const vibrate = (milliseconds: number) => void navigator.vibrate?.(milliseconds);

export const haptics = {
  light: () => vibrate(LIGHT_MS),
  medium: () => vibrate(MEDIUM_MS),
};
