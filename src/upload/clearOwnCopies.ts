import { files } from "../platform/files";

/** Where `ownCopies` lie. */
export const FOLDER = "references";

export const clearOwnCopies = (): Promise<void> => files.documents.delete(FOLDER);
