/** Caches that take longer may never answer: then the network has to. */
const PATIENCE_MS = 3000;
/** Without a network, only they are left. */
const LONG_PATIENCE_MS = 20_000;

export function patience(milliseconds = PATIENCE_MS): Promise<undefined> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds));
}

/** What the caches have, or nothing where they fail or don't answer in time. */
export function askCaches(file: string, cacheName?: string): Promise<Response | undefined> {
  return Promise.race([match(file, cacheName), patience()]);
}

/** What the caches have, or else the network. */
export async function fromCaches(
  file: string,
  fromNetwork: () => Promise<Response>,
  cacheName?: string,
): Promise<Response> {
  const kept = match(file, cacheName);
  const soon = await Promise.race([kept, patience()]);
  if (soon) return soon;
  try {
    return await fromNetwork();
  } catch (failure) {
    const late = await Promise.race([kept, patience(LONG_PATIENCE_MS)]);
    if (late) return late;
    throw failure;
  }
}

async function match(file: string, cacheName?: string): Promise<Response | undefined> {
  const options = { ignoreVary: true, ...(cacheName && { cacheName }) };
  return caches.match(file, options).catch(() => undefined);
}
