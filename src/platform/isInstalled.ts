/**
 * True while the page runs in a window of its own, not in a browser tab.
 */
export const isInstalled = () => window.matchMedia("(display-mode: standalone)").matches;
