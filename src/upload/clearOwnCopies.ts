import { files } from "../platform/files";

export const FOLDER = "references";

export const clearOwnCopies = (): Promise<void> => files.documents.delete(FOLDER);
