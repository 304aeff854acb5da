import { files } from "../platform/files";

/** The folder in which `ownCopies` keeps its files. */
export const FOLDER = "references";

export const clearOwnCopies = (): Promise<void> => files.documents.delete(FOLDER);
