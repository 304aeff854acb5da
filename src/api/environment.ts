const servedFrom = globalThis.location?.origin ?? "";

/** The addresses of the servers, and what identifies the app to them. */
export const environment = {
  /** Scheme and host, without a path. */
  apiRootUrl: import.meta.env.VITE_API_ROOT || servedFrom,
  channel: import.meta.env.VITE_CHANNEL?.trim().toLowerCase() || "nimbo",
  authPublicKey: import.meta.env.VITE_AUTH_PUBLIC_KEY ?? "",
  supportEmail: import.meta.env.VITE_SUPPORT_EMAIL ?? "",
  createHelpUrl: import.meta.env.VITE_CREATE_HELP_URL,
  /** The address of the app's own web pages. */
  h5BaseUrl: import.meta.env.VITE_WEB_ROOT || servedFrom,
  /** Other addresses whose links lead into the app. */
  linkRoots: (import.meta.env.VITE_LINK_ROOTS ?? "").split(",").map(rootOf).filter(Boolean),
  /** The origins of all servers and pages that belong to the app. */
  get ownOrigins(): readonly string[] {
    const roots = [environment.h5BaseUrl, environment.apiRootUrl, ...environment.linkRoots];
    return roots.filter(Boolean).map((root) => new URL(root).origin);
  },
  get h5MobileBaseUrl() {
    return `${this.h5BaseUrl}/nimboMobile`;
  },
};

/**
 * Resolves an entry such as "+1000" to the port 1000 above the app's own: there the local server has the
 * campaign pages.
 */
function rootOf(entry: string): string {
  if (!entry.startsWith("+")) return entry;
  if (!servedFrom) return "";
  const { protocol, hostname, port } = new URL(servedFrom);
  return port && `${protocol}//${hostname}:${Number(port) + Number(entry)}`;
}
