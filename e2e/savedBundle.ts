export { DraftService } from "../src/saved/DraftService";
export { GStorage } from "../src/storage/GStorage";
