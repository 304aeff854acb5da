/** The file extension in an address, such as ".jpg", or `usual` if there is none. */
export const endingOfAddress = (url: string, usual: string): string =>
  /\.[a-z0-9]{1,5}(?=[?#]|$)/i.exec(url)?.[0] ?? usual;
