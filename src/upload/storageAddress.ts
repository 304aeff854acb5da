export function endpointUrl(endpoint: string): URL {
  return new URL(endpoint.includes("://") ? endpoint : `https://${endpoint}`);
}

/** The bucket is a subdomain of the endpoint, or a folder if the endpoint has a path. */
export function bucketAddress(endpoint: string, bucket: string): string {
  const url = endpointUrl(endpoint);
  return url.pathname === "/" ? `${url.protocol}//${bucket}.${url.host}` : `${url.href}/${bucket}`;
}
