/*
 * Asks before an author is unfollowed; the caller does the unfollowing.
 */
import { confirm } from "./confirm";

export const UnfollowConfirmDialog = {
  show: () => confirm({ title: "不再关注该作者？", confirmLabel: "不再关注" }),
};
