/*
 * Shows the home page for messages: shortcuts to likes, fans and comments, rows for system and
 * activity messages, and the section for direct messages. Counts and previews come from the shared
 * `unreadNotices`, so the page loads none of the notice lists itself. Pulling down wakes the live
 * socket and then refreshes the counts.
 */
import { observer } from "mobx-react-lite";
import { useRef, useState } from "react";
import { session } from "../../api/Session";
import { DmHomeSection } from "../../chat/list/DmHomeSection";
import { ListRow } from "../../ui/ListRow";
import { pages } from "../../kernel/PageStack";
import { unreadNotices } from "../../services/unreadNotices";
import { liveSocket } from "../../services/LiveSocket";
import { LoginFirst } from "../../ui/LoginFirst";
import { PullSpace } from "../../ui/PullSpace";
import { PullToRefresh } from "../../ui/PullToRefresh";
import { TitleBar } from "../../ui/TitleBar";
import { UnreadBadge } from "../../ui/UnreadBadge";
import activityIcon from "./assets/activity.svg";
import commentsIcon from "./assets/comments.svg";
import fansIcon from "./assets/fans.svg";
import likesIcon from "./assets/likes.svg";
import systemIcon from "./assets/system.svg";
import { formatMessageTime } from "./formatMessageTime";
import styles from "./MessagesPage.module.css";
import { LISTED } from "./noticeLists";

/**
 * `types` sets what the badge counts and `route` where a tap leads. Both must mean the same list,
 * or the badge would announce notices that the opened page doesn't show. Routes also serve as
 * React keys, so they must differ.
 */
const SHORTCUTS = [
  { title: "赞与收藏", icon: likesIcon, types: LISTED.likes, route: "/messages/likes" },
  { title: "新增粉丝", icon: fansIcon, types: LISTED.fans, route: "/messages/fans" },
  { title: "评论", icon: commentsIcon, types: LISTED.comments, route: "/messages/comments" },
];

/**
 * Unlike the shortcuts, these rows preview their latest notice. The preview looks at the first of
 * the `types` alone, while the badge counts all of them, so the order within `LISTED` matters
 * here.
 */
const ROWS = [
  { title: "系统通知", icon: systemIcon, types: LISTED.system, route: "/messages/system" },
  {
    title: "活动消息",
    icon: activityIcon,
    types: LISTED.activities,
    route: "/messages/activities",
  },
];

export const MessagesPage = observer(() => (
  <main className={styles.page}>
    <TitleBar title="消息" withoutBack />
    {session.isAuthenticated ? <MessagesListBody /> : <LoginFirst text="请先登录" />}
  </main>
));

/**
 * A component of its own, mounted while someone is signed in. Signing out drops its pull state
 * along with it.
 */
const MessagesListBody = observer(() => {
  const scroller = useRef<HTMLDivElement>(null);
  // Created once, as a gesture spans many renders and a new object would lose its progress.
  const [pull] = useState(() => new PullToRefresh(refresh));

  return (
    <div ref={scroller} className={styles.scroller}>
      <PullSpace pull={pull} scroller={scroller}>
        <div className={styles.column}>
          <nav className={styles.shortcuts}>
            {SHORTCUTS.map(({ title, icon, types, route }) => (
              <button key={route} type="button" onClick={() => void pages.open(route)}>
                <span className={styles.icon}>
                  <img src={icon} alt="" width={48} height={48} />
                  <UnreadBadge count={unreadNotices.countOf(types)} className={styles.badge} />
                </span>
                {title}
              </button>
            ))}
          </nav>
          {ROWS.map(({ title, icon, types, route }) => {
            const latest = unreadNotices.latestOf(types[0]);
            // Stays empty until the notices are known, so that "暂无系统通知" isn't claimed while they
            // are still loading. The row prefers the latest title, then its content, then this
            // text.
            const none = unreadNotices.isKnown ? `暂无${title}` : "";
            return (
              <ListRow
                key={route}
                picture={
                  <span className={styles.icon}>
                    <img src={icon} alt="" width={44} height={44} />
                    <UnreadBadge count={unreadNotices.countOf(types)} className={styles.badge} />
                  </span>
                }
                title={title}
                text={latest?.title || latest?.content || none}
                time={formatMessageTime(latest?.createdAt)}
                hasUnread={false}
                onTap={() => void pages.open(route)}
              />
            );
          })}
          <DmHomeSection />
        </div>
      </PullSpace>
    </div>
  );
});

/**
 * The steps run in order: the refresh starts after the socket call has settled, and a rejection
 * there skips it and reaches the caller.
 */
async function refresh(): Promise<void> {
  await liveSocket.wake();
  await unreadNotices.refresh();
}
