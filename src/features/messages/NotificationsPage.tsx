/*
 * Shows the system notices as cards with an icon, text and time. It uses the same "system" list as
 * `GlobalMessagePage` can, but with its own card, and leaves loading and the login prompt to
 * `NoticeList`.
 */
import { useState } from "react";
import type { MessageApiRecord } from "../../api/MessageApiRecord";
import { Icon } from "../../ui/Icon";
import { NoticeList } from "./components/NoticeList";
import { formatMessageTime } from "./formatMessageTime";
import { createNoticeList } from "./noticeLists";
import styles from "./NotificationsPage.module.css";
import { openGlobalMessage } from "./openGlobalMessage";

export function NotificationsPage() {
  const [list] = useState(() => createNoticeList("system"));
  return <NoticeList title="通知" list={list} emptyText="暂无通知" Row={NoticeCard} />;
}

function NoticeCard({ notice }: { notice: MessageApiRecord }) {
  const { title, details, linkUrl, postId, createdAt } = notice;
  // Shared by both forms of the card. A notice with a post gets the film icon, others the bell.
  const content = (
    <>
      <span className={postId ? styles.work : styles.news}>
        <Icon name={postId ? "film" : "bell"} size={20} />
      </span>
      <span className={styles.text}>
        <strong>{title || "消息通知"}</strong>
        <span>{details}</span>
        <time>{formatMessageTime(createdAt)}</time>
      </span>
    </>
  );
  // With neither a link nor a post there is nothing to open, so the card is a plain block and not
  // a button. Either one is enough for the tappable form with its arrow.
  if (!linkUrl && !postId) return <div className={styles.card}>{content}</div>;
  return (
    <button type="button" className={styles.card} onClick={() => openGlobalMessage(notice)}>
      {content}
      <Icon name="chevronRight" size={18} />
    </button>
  );
}
