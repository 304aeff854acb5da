import { observer } from "mobx-react-lite";
import { type ComponentType, type ReactNode, useEffect } from "react";
import type { MessageApiRecord } from "../../../api/MessageApiRecord";
import { session } from "../../../api/Session";
import type { PagedList } from "../../../kernel/PagedList";
import { LoginFirst } from "../../../ui/LoginFirst";
import { NoData } from "../../../ui/NoData";
import { PagedView } from "../../../ui/PagedView";
import { TitleBar } from "../../../ui/TitleBar";
import { noticePostOpener } from "../NoticePostOpener";
import styles from "./NoticeList.module.css";

interface Props {
  title: ReactNode;
  list: PagedList<MessageApiRecord>;
  /** In place of a list without notices. */
  emptyText: string;
  Row: ComponentType<{ notice: MessageApiRecord }>;
  /** The notice that a push has led to. */
  highlightId?: string | undefined;
  /** Below the notices. */
  children?: ReactNode;
}

/** A page of notices, the newest first. */
export const NoticeList = observer((props: Props) => {
  const { title, list, emptyText, Row, highlightId = "", children } = props;

  useEffect(() => {
    const begin = () => session.isAuthenticated && void list.refresh();
    begin();
    return session.onPersonChange(() => {
      list.clear();
      begin();
    });
  }, [list]);

  return (
    <main className={styles.page}>
      <TitleBar title={title} />
      {session.isAuthenticated ? (
        <PagedView
          list={list}
          empty={<NoData text={emptyText} />}
          endText="没有更多了"
          reach="200px"
          below={<div className={styles.column}>{children}</div>}
        >
          {(notices) => (
            <div className={styles.column}>
              {list.state === "refreshFailed" && notices.length > 0 && (
                <button type="button" className={styles.stale} onClick={() => void list.retry()}>
                  加载失败，点击重试
                </button>
              )}
              <ul className={styles.notices}>
                {notices.map((notice) => {
                  const isMeant = highlightId !== "" && notice.id === highlightId;
                  return (
                    <li
                      key={notice.id}
                      ref={isMeant ? bringIntoSight : undefined}
                      data-highlighted={isMeant}
                      aria-busy={noticePostOpener.openingId === notice.id}
                    >
                      <Row notice={notice} />
                    </li>
                  );
                })}
              </ul>
            </div>
          )}
        </PagedView>
      ) : (
        <LoginFirst text="请先登录" />
      )}
    </main>
  );
});

function bringIntoSight(row: HTMLLIElement | null): void {
  row?.scrollIntoView({ behavior: "smooth", block: "center" });
}
