/** An endpoint comes with or without its scheme. */
export function endpointUrl(endpoint: string): URL {
  return new URL(endpoint.includes("://") ? endpoint : `https://${endpoint}`);
}

/** Buckets are hosts, or folders where the endpoint has a path. */
export function bucketAddress(endpoint: string, bucket: string): string {
  const url = endpointUrl(endpoint);
  return url.pathname === "/" ? `${url.protocol}//${bucket}.${url.host}` : `${url.href}/${bucket}`;
}
