/*
 * Shows either the comments a person received or their own, switched by a sheet that opens from
 * the title. Both lists are created with the page, and `filter` decides which one goes to
 * `NoticeList`, together with its sorting and highlight. A row opens the post through the shared
 * `noticePostOpener` or starts an answer in `ReplySheet`.
 */
import { useState } from "react";
import { MESSAGE_TYPES, type MessageApiRecord } from "../../api/MessageApiRecord";
import { ActionSheet } from "../../ui/ActionSheet";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { Icon } from "../../ui/Icon";
import { NoticeList } from "./components/NoticeList";
import { NoticeRow, Quote } from "./components/NoticeRow";
import { ReplySheet } from "./components/ReplySheet";
import styles from "./MessageCommentsPage.module.css";
import { createNoticeList, createOwnComments } from "./noticeLists";
import { noticePostOpener } from "./NoticePostOpener";
import { readCommentContext } from "./readCommentContext";

type Filter = "received" | "mine";

const FILTERS = [
  { label: "我的评论", value: "mine" },
  { label: "我收到的", value: "received" },
] as const;

/**
 * Used when a notice has no title. Types not listed here are worded as a reply to a comment by
 * `deedOf`.
 */
const DEEDS: Readonly<Record<number, string>> = {
  [MESSAGE_TYPES.commentLike]: "赞了你的评论",
  [MESSAGE_TYPES.postComment]: "评论了你的作品",
};

export function MessageCommentsPage({ highlightId }: { highlightId: string }) {
  // Kept side by side, so switching the filter doesn't create a list anew. `key={filter}` below
  // still remounts `NoticeList`, which resets its highlight and refreshes the list it now gets.
  const [lists] = useState(() => ({
    received: createNoticeList("comments"),
    mine: createOwnComments(),
  }));
  const [filter, setFilter] = useState<Filter>("received");
  // If the sheet yields no choice, `??` keeps the present filter.
  const change = async () => setFilter((await ActionSheet.show(FILTERS)) ?? filter);

  return (
    <NoticeList
      key={filter}
      title={
        <button
          type="button"
          className={styles.filter}
          title="切换列表"
          onClick={() => void change()}
        >
          {FILTERS.find(({ value }) => value === filter)?.label}
          <Icon name="chevronRight" size={16} />
        </button>
      }
      list={lists[filter]}
      emptyText="暂无评论消息"
      // A push notification that opens this page is about a received comment.
      highlightId={filter === "received" ? highlightId : ""}
      sorting={filter === "mine" ? newestFirst : undefined}
      Row={CommentRow}
    />
  );
}

/**
 * A notice about a like has no reply button. A deleted original is named as such in place of its
 * quote.
 */
function CommentRow({ notice }: { notice: MessageApiRecord }) {
  const { quote, isQuoteDeleted, isByPostAuthor } = readCommentContext(notice);
  return (
    <NoticeRow
      notice={notice}
      deed={deedOf(notice)}
      mark={isByPostAuthor && <em className={styles.author}>作者</em>}
      onTap={() => open(notice)}
    >
      <p className={styles.content}>{notice.content || "暂无评论内容"}</p>
      <Quote text={isQuoteDeleted ? "原评论已删除" : quote} />
      {notice.messageType !== MESSAGE_TYPES.commentLike && (
        <button type="button" className={styles.reply} onClick={() => reply(notice)}>
          <Icon name="chat" size={16} />
          回复
        </button>
      )}
    </NoticeRow>
  );
}

function deedOf({ title, messageType }: MessageApiRecord): string {
  return title || (DEEDS[messageType] ?? "回复了你的评论");
}

/**
 * Comes after zero, so a positive result puts `other` first: times 100 and 300 give 200, and the
 * one from 300 leads. A notice without a date counts as 0 and sinks to the end.
 */
function newestFirst(one: MessageApiRecord, other: MessageApiRecord): number {
  return (other.createdAt?.getTime() ?? 0) - (one.createdAt?.getTime() ?? 0);
}

function open(notice: MessageApiRecord): void {
  if (notice.postId) void noticePostOpener.open(notice);
  else CustomSnackBar.showCenterToast("未找到对应作品");
}

/**
 * The checks come before the sheet opens, so nobody types an answer that has no post to go to.
 * With both content and post missing, the message about the content wins.
 */
function reply(notice: MessageApiRecord): void {
  if (!notice.content) CustomSnackBar.showCenterToast("此内容不存在");
  else if (!notice.postId) CustomSnackBar.showCenterToast("未找到对应作品");
  else ReplySheet.show(notice);
}
