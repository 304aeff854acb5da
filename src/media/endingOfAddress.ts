/** How the name of the file behind an address ends, such as ".jpg"; `usual` if it doesn't say. */
export const endingOfAddress = (url: string, usual: string): string =>
  /\.[a-z0-9]{1,5}(?=[?#]|$)/i.exec(url)?.[0] ?? usual;
