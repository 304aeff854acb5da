import { NetworkUploadGuard } from "./NetworkUploadGuard";
import { probeNetworkReachable } from "../platform/probeNetworkReachable";
import { endpointUrl } from "./storageAddress";

/** The storage's host, once an upload has learnt it. The app's own host is probed in any case. */
let hosts: readonly string[] = [];

export function rememberEndpoint(endpoint: string): void {
  const { host, protocol } = endpointUrl(endpoint);
  // Hosts are probed over HTTPS.
  if (hosts.length === 0 && protocol === "https:") hosts = [host];
}

/** Fails at once where an upload could only wait for its time-out. */
export async function ensureNetworkForUpload(): Promise<void> {
  if (await probeNetworkReachable(hosts)) return;
  throw new DOMException("网络不可用，请检查网络连接后重试", "NetworkError");
}

/** Runs an upload until the caller gives up or the network is gone. */
export async function whileOnline(
  givenUp: AbortSignal,
  upload: (signal: AbortSignal, noteProgress: () => void) => Promise<void>,
): Promise<void> {
  const guard = new NetworkUploadGuard(undefined, hosts);
  const { signal } = guard.controller;
  guard.start();
  try {
    await upload(AbortSignal.any([givenUp, signal]), () => guard.noteProgress());
  } finally {
    guard.dispose();
    // After a failure, what is still on its way ends too.
    guard.controller.abort();
  }
}
