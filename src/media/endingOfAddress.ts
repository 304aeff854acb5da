/**
 * Finds ".mp4" in "/1.mp4?x=1"; without an ending, returns `usual`.
 */
export const endingOfAddress = (url: string, usual: string): string =>
  /\.[a-z0-9]{1,5}(?=[?#]|$)/i.exec(url)?.[0] ?? usual;
