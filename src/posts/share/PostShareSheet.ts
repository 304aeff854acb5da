import { sharePost } from "../../api/account";
import type { AnalyticsEventTrackParams } from "../../api/analytics";
import { messageOf } from "../../api/ApiError";
import { environment } from "../../api/environment";
import { segment } from "../../api/request";
import { session } from "../../api/Session";
import { bestEffort } from "../../kernel/bestEffort";
import { AnalyticsContentInteraction } from "../../services/analytics/AnalyticsContentInteraction";
import { type ShareAction, ShareBottomSheet } from "../../services/share/ShareBottomSheet";
import { confirm } from "../../ui/confirm";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { analyticsContentOf } from "../analyticsContentOf";
import { blockPerson } from "../people/blockPerson";
import { changedPosts } from "../changedPosts";
import { deletePosts } from "../calls/deletePosts";
import { coverOf, isVideo, type Post } from "../Post";
import { forgetPost } from "../calls/postById";
import { ReportReasonSheet } from "./ReportReasonSheet";
import { S } from "../../i18n/S";

/** Ways to pass a post on, and what else one can do about it: delete one's own, or report another's. */
export const PostShareSheet = {
  /** Resolves once the sheet has closed. */
  show(post: Post): Promise<void> {
    const isOwn = post.userId !== "" && post.userId === session.currentUser?.id;
    return ShareBottomSheet.show(asShareable(post), isOwn ? ownActions(post) : otherActions(post));
  },
};

function asShareable(post: Post) {
  const event = AnalyticsContentInteraction.forShare(analyticsContentOf(post));
  return {
    title: post.title.trim() || S.appName,
    description: post.description.trim() || "快来看看这条内容～",
    thumbnailUrl: coverOf(post),
    link: webPageOf(post),
    shared: { id: post.id, type: "post" },
    onShare: () => bestEffort(countShare(post.id, event)),
  } as const;
}

async function countShare(postId: string, event: AnalyticsEventTrackParams): Promise<void> {
  await sharePost(postId, event);
  forgetPost(postId);
  changedPosts.send(postId);
}

/** Where those without the app see the post. */
function webPageOf(post: Post): string {
  const kind = isVideo(post) ? "video" : "image";
  return `${environment.h5MobileBaseUrl}/#/post/${kind}/${segment(post.id)}`;
}

function ownActions({ id }: Post): readonly ShareAction[] {
  return [{ label: "删除", icon: "delete", take: () => askAndDelete(id) }];
}

function otherActions({ id, userId }: Post): readonly ShareAction[] {
  return [
    {
      label: "举报",
      icon: "report",
      take: () => session.requireLogin() && ReportReasonSheet.show(id),
    },
    { label: "拉黑", icon: "block", take: () => blockPerson(userId) },
  ];
}

const DELETE_QUESTION = {
  title: "确认删除",
  text: "作品删除后，此操作不可恢复",
  confirmLabel: "确定",
};

async function askAndDelete(postId: string): Promise<void> {
  if (!(await confirm(DELETE_QUESTION))) return;
  try {
    await deletePosts([postId]);
    CustomSnackBar.showCenterToast("删除成功");
  } catch (error) {
    CustomSnackBar.showCenterToast(`删除失败: ${messageOf(error)}`);
  }
}
