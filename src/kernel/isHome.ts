/**
 * Compares a path exactly with both home routes, so "/home/" doesn't count.
 */
const HOME = ["/", "/home"];

export const isHome = (path: string | undefined) => HOME.includes(path ?? "");
