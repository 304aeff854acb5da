/*
 * Lists the likes and favorites a person received. `NoticeList` loads them and finds the
 * highlighted one; a tapped row leads to the post or, without one, to the notice's link.
 */
import { useState } from "react";
import { MESSAGE_TYPES, type MessageApiRecord } from "../../api/MessageApiRecord";
import { NoticeList } from "./components/NoticeList";
import { NoticeRow, Quote } from "./components/NoticeRow";
import { createNoticeList } from "./noticeLists";
import { noticePostOpener } from "./NoticePostOpener";
import { openMessageLink } from "./openMessageLink";

export function MessageLikesPage({ highlightId }: { highlightId: string }) {
  const [list] = useState(() => createNoticeList("likes"));
  return (
    <NoticeList
      title="收到的赞和收藏"
      list={list}
      emptyText="暂无消息"
      highlightId={highlightId}
      Row={LikeRow}
    />
  );
}

function LikeRow({ notice }: { notice: MessageApiRecord }) {
  return (
    <NoticeRow notice={notice} deed={deedOf(notice)} initial="赞" onTap={() => open(notice)}>
      <Quote text={notice.content} />
    </NoticeRow>
  );
}

/**
 * The notice's own title wins. Without it, any type other than a post favorite is worded as a
 * like.
 */
function deedOf({ title, messageType }: MessageApiRecord): string {
  return title || (messageType === MESSAGE_TYPES.postFavorite ? "收藏了你的内容" : "赞了你的内容");
}

/**
 * Inside this module the name hides the browser's global `open`.
 */
function open(notice: MessageApiRecord): void {
  void (notice.postId ? noticePostOpener.open(notice) : openMessageLink(notice.linkUrl));
}
