import { observer } from "mobx-react-lite";
import { type ComponentType, type ReactNode, useEffect, useRef, useState } from "react";
import type { MessageApiRecord } from "../../../api/MessageApiRecord";
import { session } from "../../../api/Session";
import type { PagedList } from "../../../kernel/PagedList";
import { Approach } from "../../../ui/Approach";
import { ListEnd } from "../../../ui/ListEnd";
import { LoadingView } from "../../../ui/LoadingView";
import { LoadFailed, NoData } from "../../../ui/NoData";
import { PullSpace } from "../../../ui/PullSpace";
import { PullToRefresh } from "../../../ui/PullToRefresh";
import { TitleBar } from "../../../ui/TitleBar";
import { useStill } from "../../../ui/useStill";
import { noticePosts } from "../NoticePostOpener";
import styles from "./NoticeList.module.css";
import { SignInFirst } from "./SignInFirst";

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
  const { title, list, Row, highlightId = "", children } = props;
  const scroller = useRef<HTMLDivElement>(null);
  const [pull] = useState(() => new PullToRefresh(() => list.refresh()));
  const items = useStill(list.items, pull.isRunning);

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
      <div ref={scroller} className={styles.scroller}>
        <PullSpace pull={pull} scroller={scroller}>
          <div className={styles.column}>
            {list.state === "refreshFailed" && items.length > 0 && (
              <button type="button" className={styles.stale} onClick={() => void list.retry()}>
                加载失败，点击重试
              </button>
            )}
            <ul className={styles.notices}>
              {items.map((notice) => {
                const isMeant = highlightId !== "" && notice.id === highlightId;
                return (
                  <li
                    key={notice.id}
                    ref={isMeant ? bringIntoSight : undefined}
                    data-highlighted={isMeant}
                    aria-busy={noticePosts.openingId === notice.id}
                  >
                    <Row notice={notice} />
                  </li>
                );
              })}
              {list.canLoadMore && (
                <Approach key={items.length} reach="200px" onSeen={() => void list.loadMore()} />
              )}
            </ul>
            <ListState {...props} />
            {children}
          </div>
        </PullSpace>
      </div>
    </main>
  );
});

const ListState = observer(({ list, emptyText }: Props) => {
  if (list.items.length > 0) return <ListEnd posts={list} endText="没有更多了" />;
  if (list.isEmpty) return <NoData text={emptyText} />;
  if (!session.isAuthenticated) return <SignInFirst />;
  if (!list.hasFailed)
    return (
      <div className={styles.waiting}>
        <LoadingView />
      </div>
    );
  return <LoadFailed error={list.error} onRetry={() => void list.retry()} />;
});

function bringIntoSight(row: HTMLLIElement | null): void {
  row?.scrollIntoView({ behavior: "smooth", block: "center" });
}
