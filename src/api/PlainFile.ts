declare const plain: unique symbol;

/**
 * A file without metadata such as place, time or camera. Only such files can be uploaded: `withoutMetadata`
 * makes them.
 */
export type PlainFile = File & { readonly [plain]: true };

/** A random name for the upload, as the real one may hold the time of a photo or something private. */
export const plainNameOf = ({ name }: PlainFile): string =>
  `${crypto.randomUUID()}.${name.split(".").at(-1)}`;
