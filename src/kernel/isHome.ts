/** The home page has two addresses. */
const HOME = ["/", "/home"];

export const isHome = (path: string | undefined) => HOME.includes(path ?? "");
