/**
 * Sets upload limits in units of 1024 × 1024 bytes.
 */
export const LARGEST_UPLOAD_MB = { picture: 10, reference: 10, face: 5 };

/** In bytes. */
export const largestUpload = (kind: keyof typeof LARGEST_UPLOAD_MB) =>
  LARGEST_UPLOAD_MB[kind] * 1024 ** 2;
