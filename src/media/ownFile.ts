/** The folders in which the app keeps pictures. */
const OWN_PATH = /^\/(temporary|documents)\//;

/** A picture on the web, or a file on this device. */
export interface PictureSource {
  source: string | Blob;
  /** Whether the app wrote the source. A text from a server or another person never names a file here. */
  isOwn?: boolean;
}

/** The file that a source stands for, or none if it is an address. */
export function ownFile({ source, isOwn = false }: PictureSource): Blob | string | undefined {
  if (typeof source !== "string") return source;
  return isOwn && OWN_PATH.test(source) ? source : undefined;
}
