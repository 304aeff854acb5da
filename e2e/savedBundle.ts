export { decided } from "../src/api/testDecision";
export { postDrafts } from "../src/saved/postDrafts";
export { GStorage } from "../src/storage/GStorage";
