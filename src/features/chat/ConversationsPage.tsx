/*
 * Draws a page of conversations whose title, texts, selection and row component come from the
 * caller. The outer component waits until the signed-in account has a repository, then hands it to
 * the inner one, which loads the list and draws the rows. The list loads again when the user
 * returns to the page or pulls it down. The same waiting view serves for a missing repository and
 * for an empty list.
 */
import { observer } from "mobx-react-lite";
import { type ComponentType, useRef, useState } from "react";
import { session } from "../../api/Session";
import type { DmConversation } from "../../chat/DmConversation";
import { DmRepositories } from "../../chat/DmRepositories";
import type { DmRepository } from "../../chat/DmRepository";
import { ConversationList } from "../../chat/list/ConversationList";
import { ConversationRows } from "../../chat/list/ConversationRows";
import { usePageController, useReturn } from "../../kernel/PageContext";
import { LoadFailed, NoData } from "../../ui/NoData";
import { PullSpace } from "../../ui/PullSpace";
import { PullToRefresh } from "../../ui/PullToRefresh";
import { Spinner } from "../../ui/Spinner";
import { TitleBar } from "../../ui/TitleBar";
import styles from "./ConversationsPage.module.css";

export interface RowProps {
  conversation: DmConversation;
  repository: DmRepository;
}

interface Props {
  title: string;
  emptyText: string;
  endText?: string;
  /**
   * Runs during the drawing of an observer, so a change to the observable data it reads draws the
   * list again.
   */
  choose: (repository: DmRepository) => readonly DmConversation[];
  Row: ComponentType<RowProps>;
}

export const ConversationsPage = observer((props: Props) => {
  // A signed-in session may still lack a repository, which shows the spinner; a guest gets the
  // empty text at once. The account's id is the key below, so a change of account starts over with
  // a new list.
  const current = session.isAuthenticated ? DmRepositories.current : undefined;
  return (
    <main className={styles.page}>
      <TitleBar title={props.title} />
      {current ? (
        <Conversations key={current.accountId} repository={current} {...props} />
      ) : (
        <Waiting isWorthwhile={session.isAuthenticated} emptyText={props.emptyText} />
      )}
    </main>
  );
});

const Conversations = observer(({ repository, ...props }: Props & { repository: DmRepository }) => {
  const list = usePageController(() => new ConversationList(repository));
  useReturn(() => void list.load());
  const [pull] = useState(() => new PullToRefresh(() => list.load()));
  const scroller = useRef<HTMLDivElement>(null);
  const conversations = props.choose(repository);
  // The loading state matters just while there are no rows. Once some are shown, they stay on
  // screen even if a later load fails.
  const isEmpty = conversations.length === 0;

  return (
    <div ref={scroller} className={styles.scroller}>
      <PullSpace pull={pull} scroller={scroller}>
        <ConversationRows rows={conversations}>
          {(conversation) => (
            <props.Row
              key={conversation.peer.id}
              conversation={conversation}
              repository={repository}
            />
          )}
        </ConversationRows>
        {!isEmpty && props.endText && <p className={styles.end}>{props.endText}</p>}
        {isEmpty && list.state === "failed" && (
          <LoadFailed error={list.error} onRetry={() => void list.load()} />
        )}
        {isEmpty && list.state !== "failed" && (
          <Waiting
            isWorthwhile={list.state === "loading" && !pull.isRunning}
            emptyText={props.emptyText}
          />
        )}
      </PullSpace>
    </div>
  );
});

/**
 * Waiting is worthwhile if something may still arrive. During a pull the caller passes false, so
 * the text stays and no second spinner appears in the list.
 */
function Waiting({ isWorthwhile, emptyText }: { isWorthwhile: boolean; emptyText: string }) {
  if (!isWorthwhile) return <NoData text={emptyText} />;
  return (
    <p className={styles.waiting}>
      <Spinner />
    </p>
  );
}
