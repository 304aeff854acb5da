const PATIENCE_MS = 3000;
/** If the caches were slow and the network then fails, the caches get this much longer. */
const LONG_PATIENCE_MS = 20_000;

export function patience(milliseconds = PATIENCE_MS): Promise<undefined> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds));
}

/** Also returns undefined if the caches fail or don't answer in time. */
export function askCaches(file: string, cacheName?: string): Promise<Response | undefined> {
  return Promise.race([match(file, cacheName), patience()]);
}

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
