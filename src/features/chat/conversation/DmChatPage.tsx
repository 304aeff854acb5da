import { observer } from "mobx-react-lite";
import { usePageController } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { CustomAvatar } from "../../../media/CustomAvatar";
import { openPersonPage } from "../../../posts/openPersonPage";
import type { ChatVisit } from "../../../services/chatPage";
import { Icon } from "../../../ui/Icon";
import { NoData } from "../../../ui/NoData";
import { UsernameText } from "../../../ui/UsernameText";
import { ACCOUNT_CHANGED, DmChatController } from "./DmChatController";
import styles from "./DmChatPage.module.css";
import { DmComposer } from "./DmComposer";
import { MessageList } from "./MessageList";

export const DmChatPage = observer(({ visit }: { visit: ChatVisit }) => {
  const chat = usePageController(() => new DmChatController(visit));

  return (
    <main className={styles.page}>
      <header className={styles.bar}>
        <button type="button" aria-label="返回" onClick={() => void pages.back()}>
          <Icon name="back" />
        </button>
        <Peer chat={chat} />
      </header>
      {chat.isExpired ? (
        <NoData text={ACCOUNT_CHANGED} />
      ) : (
        <>
          <MessageList chat={chat} />
          <DmComposer chat={chat} />
        </>
      )}
    </main>
  );
});

const Peer = observer(({ chat: { peer } }: { chat: DmChatController }) => (
  <button type="button" className={styles.peer} onClick={() => openPersonPage(peer.id)}>
    <CustomAvatar url={peer.avatar} name={peer.name} size={36} />
    <h1>
      <UsernameText name={peer.name} />
    </h1>
  </button>
));
