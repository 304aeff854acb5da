/** The home page has an address of its own, and that of the whole app. */
const HOME = ["/", "/home"];

export const isHome = (path: string | undefined) => HOME.includes(path ?? "");
