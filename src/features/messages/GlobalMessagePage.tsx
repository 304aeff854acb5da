/*
 * Shows the system or activity messages as a list of tappable cards. The page picks the list by
 * name and supplies the card, while `NoticeList` does the loading, the empty state and the login
 * prompt.
 */
import { useState } from "react";
import type { MessageApiRecord } from "../../api/MessageApiRecord";
import { Icon } from "../../ui/Icon";
import { NoticeList } from "./components/NoticeList";
import { formatMessageTime } from "./formatMessageTime";
import styles from "./GlobalMessagePage.module.css";
import { createNoticeList } from "./noticeLists";
import { openGlobalMessage } from "./openGlobalMessage";

interface Props {
  title: string;
  name: "system" | "activities";
}

export function GlobalMessagePage({ title, name }: Props) {
  // The initializer runs on mounting, so one list serves the page for its whole life. A later
  // change of `name` alone would not switch it.
  const [list] = useState(() => createNoticeList(name));
  return <NoticeList title={title} list={list} emptyText="暂无消息" Row={GlobalMessage} />;
}

function GlobalMessage({ notice }: { notice: MessageApiRecord }) {
  // Missing texts get a default: an empty title becomes "消息通知", details of nothing but spaces
  // become "暂无内容", and a link without a name reads "网页链接".
  const { title, details, linkUrl, linkName, createdAt } = notice;
  return (
    <button type="button" className={styles.message} onClick={() => openGlobalMessage(notice)}>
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
