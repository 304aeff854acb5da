/**
 * Recognises a full browser storage by the exception's name; any other value gives false.
 */
export const isOutOfSpace = (error: unknown): boolean =>
  error instanceof DOMException && error.name === "QuotaExceededError";
