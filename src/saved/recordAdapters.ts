import { faceModelAdapter } from "../api/FaceModel";
import { scriptAdapters } from "../api/scripts/scriptAdapters";
import { levelInfoAdapter, userInfoDataAdapter } from "../api/UserInfoData";

/** Every kind of record that the boxes may hold. */
export const recordAdapters = [
  userInfoDataAdapter,
  levelInfoAdapter,
  ...scriptAdapters,
  faceModelAdapter,
];
