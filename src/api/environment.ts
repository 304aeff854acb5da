const servedFrom = globalThis.location?.origin ?? "";

export const environment = {
  /** Scheme and host, without a path. */
  apiRootUrl: import.meta.env.VITE_API_ROOT || servedFrom,
  channel: import.meta.env.VITE_CHANNEL?.trim().toLowerCase() || "nimbo",
  authPublicKey: import.meta.env.VITE_AUTH_PUBLIC_KEY ?? "",
  supportEmail: import.meta.env.VITE_SUPPORT_EMAIL ?? "",
  createHelpUrl: import.meta.env.VITE_CREATE_HELP_URL,
  h5BaseUrl: import.meta.env.VITE_WEB_ROOT || servedFrom,
  /** Other addresses whose links lead into the app. */
  linkRoots: (import.meta.env.VITE_LINK_ROOTS ?? "").split(",").map(rootOf).filter(Boolean),
  get ownOrigins(): readonly string[] {
    const roots = [environment.h5BaseUrl, environment.apiRootUrl, ...environment.linkRoots];
    return roots.filter(Boolean).map((root) => new URL(root).origin);
  },
  get h5MobileBaseUrl() {
    return `${this.h5BaseUrl}/nimboMobile`;
  },
};

/**
 * "+1000" gives the app's own address with a port 1000 higher, where the local server has the campaign pages.
 * Gives "" if the app's address names no port.
 */
function rootOf(entry: string): string {
  if (!entry.startsWith("+")) return entry;
  if (!servedFrom) return "";
  const { protocol, hostname, port } = new URL(servedFrom);
  return port && `${protocol}//${hostname}:${Number(port) + Number(entry)}`;
}
