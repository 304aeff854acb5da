import { NetworkUploadGuard } from "./NetworkUploadGuard";
import { probeNetworkReachable } from "../platform/probeNetworkReachable";
import { endpointUrl } from "./storageAddress";

let hosts: readonly string[] = [];

export function rememberEndpoint(endpoint: string): void {
  const { host, protocol } = endpointUrl(endpoint);
  // Only hosts with HTTPS can be probed.
  if (hosts.length === 0 && protocol === "https:") hosts = [host];
}

/** Throws if there is no network, so that an upload fails before its time-out. */
export async function ensureNetworkForUpload(): Promise<void> {
  if (await probeNetworkReachable(hosts)) return;
  throw new DOMException("网络不可用，请检查网络连接后重试", "NetworkError");
}

export async function whileOnline(
  givenUp: AbortSignal,
  upload: (signal: AbortSignal, noteProgress: () => void) => Promise<void>,
): Promise<void> {
  const guard = new NetworkUploadGuard(hosts);
  const { signal } = guard.controller;
  guard.start();
  try {
    await upload(AbortSignal.any([givenUp, signal]), () => guard.noteProgress());
  } finally {
    guard.dispose();
    // If the upload has failed, this aborts the requests for its other parts.
    guard.controller.abort();
  }
}
