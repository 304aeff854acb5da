const decoder = new TextDecoder("latin1");

/** Decodes each byte as one character, so that the markers in a file can be compared as text. */
export const textOf = (bytes: AllowSharedBufferSource): string => decoder.decode(bytes);
