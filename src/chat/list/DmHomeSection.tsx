/*
 * Shows the current account's conversations, with all locked strangers folded into a single row.
 * The rows come straight from the repository, while `ConversationList` only starts the loading and
 * reports its state. Spinner and error therefore appear only when there is nothing to list.
 */
import { observer } from "mobx-react-lite";
import { usePageController } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { Spinner } from "../../ui/Spinner";
import { useComeback } from "../../ui/useComeback";
import styles from "./DmHomeSection.module.css";
import { dmFormatTime } from "../dmFormatTime";
import { previewOf } from "../DmMessage";
import { DmRepositories } from "../DmRepositories";
import type { DmRepository } from "../DmRepository";
import strangersIcon from "./assets/strangers.svg";
import { ConversationList } from "./ConversationList";
import { ConversationRow } from "./ConversationRow";
import { ConversationRows } from "./ConversationRows";
import { foldStrangers } from "./foldStrangers";
import { ListRow } from "../../ui/ListRow";
import { openChat } from "./openChat";

export const DmHomeSection = observer(() => {
  const { current } = DmRepositories;
  // The key makes React build the section anew for another account, so that no list keeps the
  // former repository.
  return current && <Conversations key={current.accountId} repository={current} />;
});

const Conversations = observer(({ repository }: { repository: DmRepository }) => {
  const list = usePageController(() => new ConversationList(repository));
  const { conversations } = repository;
  // Hands over the last error along with the way to load again.
  useComeback(list.error, () => list.load());

  // Conversations from the archive can appear before the server answers, and then no spinner hides
  // them.
  if (conversations.length === 0 && list.state === "loading")
    return (
      <p className={styles.state}>
        <Spinner size={20} />
      </p>
    );
  // With conversations at hand, a failed load leaves them on the screen.
  if (conversations.length === 0 && list.state === "failed")
    return (
      <div className={styles.state}>
        <p>私信列表加载失败，请稍后重试</p>
        <button type="button" onClick={() => void list.load()}>
          重新加载
        </button>
      </div>
    );
  // "strangers" is a row of its own among the conversations, so it needs its own key and
  // component.
  return (
    <ConversationRows rows={foldStrangers(conversations)}>
      {(row) =>
        row === "strangers" ? (
          <StrangersRow key={row} repository={repository} />
        ) : (
          <ConversationRow key={row.peer.id} conversation={row} onTap={openChat} />
        )
      }
    </ConversationRows>
  );
});

const StrangersRow = observer(
  ({ repository: { lockedStrangers } }: { repository: DmRepository }) => {
    // The strangers are sorted newest first, so the first has the latest message. The unread mark
    // takes all of them into account.
    const latest = lockedStrangers[0]?.latestMessage;
    return (
      <ListRow
        picture={<img src={strangersIcon} alt="" width={44} height={44} />}
        title="陌生人消息"
        text={previewOf(latest)}
        time={dmFormatTime(latest?.createdAt)}
        hasUnread={lockedStrangers.some(({ unreadCount }) => unreadCount > 0)}
        onTap={() => void pages.open("/messages/strangers")}
      />
    );
  },
);
