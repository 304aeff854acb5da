/** Whether any server answers, even with an error: one of `hosts`, or else the one that serves the app. */
export async function probeNetworkReachable(
  hosts: readonly string[] = [],
  timeoutMs = 3000,
): Promise<boolean> {
  if (globalThis.navigator?.onLine === false) return false;
  const addresses = [...hosts.filter(Boolean).map((host) => `https://${host}/`), "/"];
  for (const address of addresses) if (await answers(address, timeoutMs)) return true;
  return false;
}

async function answers(address: string, timeoutMs: number): Promise<boolean> {
  try {
    await fetch(address, {
      method: "HEAD",
      mode: "no-cors",
      cache: "no-store",
      credentials: "omit",
      signal: AbortSignal.timeout(timeoutMs),
    });
    return true;
  } catch {
    return false;
  }
}
