/*
 * Gives the message pages their common frame: title, login prompt, paged rows, an empty state and
 * a retry button. The page passes in the list and a `Row` component, and may add a sorting, a
 * notice to highlight and content below the rows. On mounting, the list is refreshed first and
 * then searched for the highlighted notice; a change of person clears it and starts over.
 */
import { observer } from "mobx-react-lite";
import { type ComponentType, type ReactNode, useEffect, useState } from "react";
import type { MessageApiRecord } from "../../../api/MessageApiRecord";
import { session } from "../../../api/Session";
import { useReturn } from "../../../kernel/PageContext";
import type { PagedList } from "../../../kernel/PagedList";
import { Scope } from "../../../kernel/Scope";
import { LoginFirst } from "../../../ui/LoginFirst";
import { NoData } from "../../../ui/NoData";
import { PagedView } from "../../../ui/PagedView";
import { TitleBar } from "../../../ui/TitleBar";
import { noticePostOpener } from "../NoticePostOpener";
import styles from "./NoticeList.module.css";

interface Props {
  title: ReactNode;
  list: PagedList<MessageApiRecord>;
  emptyText: string;
  Row: ComponentType<{ notice: MessageApiRecord }>;
  sorting?: ((one: MessageApiRecord, other: MessageApiRecord) => number) | undefined;
  highlightId?: string | undefined;
  children?: ReactNode;
}

export const NoticeList = observer((props: Props) => {
  const { title, list, emptyText, Row, sorting, highlightId = "", children } = props;
  const [highlighted, setHighlighted] = useState<MessageApiRecord>();
  // Catches up when the person comes back to the page; signed out, there is nothing to ask for.
  useReturn(() => session.isAuthenticated && void list.catchUp());

  useEffect(() => {
    const scope = new Scope();
    const begin = async () => {
      if (!session.isAuthenticated) return;
      await list.refresh();
      // An empty id means no highlight, so no search. The scope's signal ends a search that
      // outlives this effect.
      if (highlightId)
        setHighlighted(await list.seek(({ id }) => id === highlightId, scope.signal));
    };
    const beginAnew = () => {
      // Cleared before loading, so the notices of the previous person don't stay on screen. After
      // signing out, `begin` stops at once and the list remains empty.
      list.clear();
      void begin();
    };
    void begin();
    scope.add(session.onPersonChange(beginAnew));
    // Ends the subscription and aborts the search on unmounting, and also before the effect runs
    // again for another list or id.
    return () => scope.end();
  }, [list, highlightId]);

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
              <ul className={styles.notices}>
                {(sorting ? notices.toSorted(sorting) : notices).map((notice) => {
                  // False for each row until a notice is found, since `highlighted` is undefined.
                  // Sorting works on a copy made by `toSorted`, so the list's own order, which its
                  // paging builds on, isn't touched.
                  const isMeant = notice.id === highlighted?.id;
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
      {list.state === "refreshFailed" && list.items.length > 0 && (
        <button type="button" className={styles.stale} onClick={() => void list.retry()}>
          加载失败，点击重试
        </button>
      )}
    </main>
  );
});

/**
 * A stable function, so React calls it when the ref is attached and not on each render; the view
 * doesn't jump back while the person scrolls. On detaching it receives null.
 */
function bringIntoSight(row: HTMLLIElement | null): void {
  row?.scrollIntoView({ behavior: "smooth", block: "center" });
}
