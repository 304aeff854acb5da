/*
 * Opens the share sheet for a post, with actions that depend on whose post it is: the author can
 * delete it, others can report it or block the author. Both entry points build the same title,
 * text, link and possible obstacle from the post, and differ in the ways to share and in how a
 * share is counted.
 */
import { explain } from "../../api/ApiError";
import { environment } from "../../api/environment";
import { isMe } from "../../api/isMe";
import { segment } from "../../api/request";
import { session } from "../../api/Session";
import { type ShareAction, ShareBottomSheet } from "../../services/share/ShareBottomSheet";
import type { Decision } from "../../kernel/Decision";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { decide } from "../../ui/decide";
import { listNames } from "../../ui/format/listNames";
import { wordsIn } from "../wordsIn";
import { blockPerson } from "../people/blockPerson";
import { deletePosts } from "../calls/deletePosts";
import { coverOf, isPublished, isVideo, type Post } from "../Post";
import { countShare } from "./countShare";
import { INVITATION, plainWays, sharedTitle } from "./plainWays";
import { ReportReasonSheet } from "./ReportReasonSheet";

export const PostShareSheet = {
  show(post: Post): Promise<void> {
    const shared = { id: post.id, type: "post" } as const;
    const onShare = () => void countShare(post);
    return ShareBottomSheet.show({ ...asShareable(post), shared, onShare }, actionsFor(post));
  },

  // Passes no `onShare`, since the ways from `plainWays` call `countShare` themselves.
  showPlain(post: Post): Promise<void> {
    return ShareBottomSheet.show({ ...asShareable(post), ways: plainWays(post) }, actionsFor(post));
  },
};

/**
 * A post with a blank title already shows its words as the title through `sharedTitle`, so the
 * description is then the invitation instead of the same words again.
 */
function asShareable(post: Post) {
  return {
    title: sharedTitle(post),
    description: (post.title.trim() && wordsIn(post)) || INVITATION,
    thumbnailUrl: coverOf(post),
    link: webPageOf(post),
    problem: problemWith(post),
  };
}

/**
 * Gives the text that tells why the post can't be shared, or undefined if it can. Privacy is
 * checked first, so a private post gets that reason whether or not it is published.
 */
function problemWith(post: Post): string | undefined {
  if (post.isPrivate) return "这个作品仅自己可见，无法分享";
  return isPublished(post) ? undefined : "作品通过审核后才能分享";
}

function webPageOf(post: Post): string {
  const kind = isVideo(post) ? "video" : "image";
  // For a video with the id 7 this ends in "/#/post/video/7", the form that `SHARED_POST` reads
  // back after "/nimboMobile".
  return `${environment.h5MobileBaseUrl}/#/post/${kind}/${segment(post.id)}`;
}

function actionsFor(post: Post): readonly ShareAction[] {
  return isMe(post.userId) ? ownActions(post) : otherActions(post);
}

const ownActions = (post: Post): readonly ShareAction[] => [
  { label: "删除", icon: "delete", attempt: () => askToDelete(post) },
];

function otherActions({ id, userId }: Post): readonly ShareAction[] {
  return [
    {
      label: "举报",
      icon: "report",
      // Without a login the reasons don't open, and the action gives false.
      take: () => session.requireLogin() && ReportReasonSheet.show(id),
    },
    { label: "拉黑", icon: "block", attempt: () => blockPerson(userId) },
  ];
}

/** Resolves without waiting for the deletion, so that the sheet can close. */
async function askToDelete({ id, title, description }: Post): Promise<boolean> {
  const once = await decide({
    title: "确认删除",
    text: `作品${listNames([title || description])}删除后，此操作不可恢复`,
    confirmLabel: "确定",
  });
  if (once) void deletePost(id, once);
  // Tells whether the user confirmed, not whether the deletion worked; `deletePost` shows that
  // later in a toast.
  return once !== undefined;
}

/**
 * Nobody awaits this, so it has to catch its own failures, or they would become unhandled
 * rejections.
 */
async function deletePost(postId: string, once: Decision): Promise<void> {
  try {
    await deletePosts([postId], once);
    CustomSnackBar.showCenterToast("删除成功");
  } catch (error) {
    CustomSnackBar.showCenterToast(explain("删除失败", error));
  }
}
