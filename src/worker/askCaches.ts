/** Caches that take longer may never answer, so the network is asked instead. */
const PATIENCE_MS = 3000;
/** If the network fails too, the caches get this long to answer. */
const LONG_PATIENCE_MS = 20_000;

export function patience(milliseconds = PATIENCE_MS): Promise<undefined> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds));
}

/** Looks for a file in the caches. Returns undefined if they fail or don't answer in time. */
export function askCaches(file: string, cacheName?: string): Promise<Response | undefined> {
  return Promise.race([match(file, cacheName), patience()]);
}

/** Looks for a file in the caches, and else asks the network. */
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
