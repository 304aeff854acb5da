/** Caches that take longer may never answer: then the network has to. */
const PATIENCE_MS = 3000;

export function patience(milliseconds = PATIENCE_MS): Promise<undefined> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds));
}

/** What the caches have, or nothing where they fail or don't answer. */
export function askCaches(file: string, cacheName?: string): Promise<Response | undefined> {
  const options = { ignoreVary: true, ...(cacheName && { cacheName }) };
  return Promise.race([caches.match(file, options), patience()]).catch(() => undefined);
}
