/*
 * Deletes the whole folder of kept copies, whichever account they belong to.
 */
import { files } from "../platform/files";

export const FOLDER = "/documents/references";

export const clearOwnCopies = (): Promise<void> => files.delete(FOLDER);
