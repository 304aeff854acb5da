/** The largest files that people may send, in megabytes. A video may be of any size. */
export const LARGEST_UPLOAD_MB = { picture: 10, reference: 10, face: 5 };

/** The size of the largest upload in bytes. */
export const largestUpload = (kind: keyof typeof LARGEST_UPLOAD_MB) =>
  LARGEST_UPLOAD_MB[kind] * 1024 ** 2;
