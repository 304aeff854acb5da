const OWN_PATH = /^\/documents\//;

export interface PictureSource {
  source: string | Blob;
  /**
   * Set this only for a text that the app itself wrote: `source` may then be the path of one of its files.
   */
  isOwn?: boolean;
}

export function ownFile({ source, isOwn = false }: PictureSource): Blob | string | undefined {
  if (typeof source !== "string") return source;
  return isOwn && OWN_PATH.test(source) ? source : undefined;
}
