/*
 * Lays out the page of one chat: a bar with the peer, and below it the messages and the composer.
 * One controller is made from the visit and handed to the parts, which observe it on their own.
 * Where the user is a guest or the account has changed, a notice takes the place of messages and
 * composer.
 */
import { observer } from "mobx-react-lite";
import { session } from "../../../api/Session";
import { usePageController } from "../../../kernel/PageContext";
import { CustomAvatar } from "../../../media/CustomAvatar";
import { openPersonPage } from "../../../posts/people/openPersonPage";
import type { ChatVisit } from "../../../services/chatPage";
import { BackButton } from "../../../ui/BackButton";
import { LoginFirst } from "../../../ui/LoginFirst";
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
        <BackButton />
        {!chat.isExpired && <Peer chat={chat} />}
      </header>
      <Talk chat={chat} />
    </main>
  );
});

const Talk = observer(({ chat }: { chat: DmChatController }) => {
  // Must come before the check for expiry. Signing out also ends the chat's account, and such a
  // user should be asked to log in, not told of a switched account.
  if (!session.isAuthenticated) return <LoginFirst text="请先登录后再发送私信" />;
  if (chat.isExpired) return <NoData text={ACCOUNT_CHANGED} />;
  return (
    <>
      <MessageList chat={chat} />
      <DmComposer chat={chat} />
    </>
  );
});

/**
 * A name equal to the id counts as unknown. Otherwise the name and picture form a button to the
 * person's page, which takes the picture as avatarUrl.
 */
const Peer = observer(({ chat: { peer } }: { chat: DmChatController }) => {
  // Shows neither name nor picture until the name is known.
  if (!peer.name || peer.name === peer.id) return null;
  return (
    <button
      type="button"
      className={styles.peer}
      onClick={() => openPersonPage({ ...peer, avatarUrl: peer.avatar })}
    >
      <CustomAvatar url={peer.avatar} name={peer.name} size={36} />
      <h1>
        <UsernameText name={peer.name} />
      </h1>
    </button>
  );
});
