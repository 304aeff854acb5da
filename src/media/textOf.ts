const decoder = new TextDecoder("latin1");

/** One character a byte, so that signatures can be read as text. */
export const textOf = (bytes: AllowSharedBufferSource): string => decoder.decode(bytes);
