declare const plain: unique symbol;

/**
 * A file that tells nothing but what it shows or plays: not where, when or with what it was made. Calls that
 * take a file along take one of these, and only `src/upload/withoutNotes.ts` gives it.
 */
export type PlainFile = File & { readonly [plain]: true };

/** What a server is told of its name. Cameras write the time there, and people more than that. */
export const plainNameOf = ({ name }: PlainFile): string =>
  `${crypto.randomUUID()}.${name.split(".").at(-1)}`;
