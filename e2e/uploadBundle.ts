export { session } from "../src/api/Session";
export { uploadFile } from "../src/upload/uploadFile";
