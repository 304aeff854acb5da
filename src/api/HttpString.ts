const servedFrom = globalThis.location?.origin ?? "";

/** Where the servers are, and what the app calls itself towards them. */
export const HttpString = {
  /** Scheme and host, without a path. */
  apiRootUrl: import.meta.env.VITE_API_ROOT || servedFrom,
  channel: import.meta.env.VITE_CHANNEL?.trim().toLowerCase() || "nimbo",
  authPublicKey: import.meta.env.VITE_AUTH_PUBLIC_KEY ?? "",
  /** The app's own web pages. */
  h5BaseUrl: import.meta.env.VITE_WEB_ROOT || servedFrom,
  /** Other addresses whose links lead into the app. */
  linkRoots: import.meta.env.VITE_LINK_ROOTS?.split(",").filter(Boolean) ?? [],
  get h5MobileBaseUrl() {
    return `${this.h5BaseUrl}/nimboMobile`;
  },
};
