import { useState } from "react";
import type { MessageApiRecord } from "../../api/MessageApiRecord";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { Icon } from "../../ui/Icon";
import { NoticeList } from "./components/NoticeList";
import { formatMessageTime } from "./formatMessageTime";
import styles from "./GlobalMessagePage.module.css";
import { createNoticeList } from "./noticeLists";
import { noticePostOpener } from "./NoticePostOpener";
import { openMessageLink } from "./openMessageLink";

interface Props {
  title: string;
  name: "system" | "activities";
}

/** What the house itself tells. */
export function GlobalMessagePage({ title, name }: Props) {
  const [list] = useState(() => createNoticeList(name));
  return <NoticeList title={title} list={list} emptyText="暂无消息" Row={GlobalMessage} />;
}

function GlobalMessage({ notice }: { notice: MessageApiRecord }) {
  const { title, details, linkUrl, linkName, createdAt } = notice;
  return (
    <button type="button" className={styles.message} onClick={() => open(notice)}>
      <strong>{title || "消息通知"}</strong>
      <time>{formatMessageTime(createdAt)}</time>
      <span className={styles.details}>{details.trim() || "暂无内容"}</span>
      {linkUrl && (
        <span className={styles.link}>
          <Icon name="link" size={16} />
          <span>{linkName || "网页链接"}</span>
        </span>
      )}
    </button>
  );
}

function open(notice: MessageApiRecord): void {
  if (notice.linkUrl) void openMessageLink(notice.linkUrl);
  else if (notice.postId) void noticePostOpener.open(notice);
  else CustomSnackBar.showCenterToast("该消息暂无详情");
}
