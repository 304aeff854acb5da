/*
 * Picks what a tapped notice opens: its link if it has one, otherwise its post, and a toast if it
 * has neither.
 */
import type { MessageApiRecord } from "../../api/MessageApiRecord";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { noticePostOpener } from "./NoticePostOpener";
import { openMessageLink } from "./openMessageLink";

export function openGlobalMessage(notice: MessageApiRecord): void {
  if (notice.linkUrl) void openMessageLink(notice.linkUrl);
  else if (notice.postId) void noticePostOpener.open(notice);
  else CustomSnackBar.showCenterToast("该消息暂无详情");
}
