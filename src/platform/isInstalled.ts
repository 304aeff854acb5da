/** Whether the app runs from the home screen. */
export const isInstalled = () => window.matchMedia("(display-mode: standalone)").matches;
