export { session } from "../src/api/Session";
export { files } from "../src/platform/files";
export { GStorage } from "../src/storage/GStorage";
/** It looks for work at once, so the boxes must be open. */
export const loadQueue = () => import("../src/posts/publish/publishQueue");
