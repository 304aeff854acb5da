/*
 * Lists the people the account has blocked, using the shared conversations page with its own kind
 * of row. A row's button lifts the block once the user has confirmed.
 */
import { observer } from "mobx-react-lite";
import { CustomAvatar } from "../../media/CustomAvatar";
import { confirm } from "../../ui/confirm";
import { ConversationsPage, type RowProps } from "./ConversationsPage";
import styles from "./DmBlacklistPage.module.css";

export function DmBlacklistPage() {
  return (
    <ConversationsPage
      title="黑名单"
      emptyText="你还没有拉黑任何人"
      choose={({ blockedConversations }) => blockedConversations}
      Row={BlockedPerson}
    />
  );
}

const BlockedPerson = observer(({ conversation, repository }: RowProps) => {
  const { name, avatar } = conversation.peer;

  async function unblock() {
    const text = `是否将“${name}”移出黑名单？`;
    const question = { title: "移出黑名单", text, cancelLabel: "取消", confirmLabel: "确定" };
    // Nothing is removed from the page here. The row goes when the repository's
    // blockedConversations no longer holds the conversation, as the page chooses its rows from
    // there.
    if (await confirm(question)) await repository.unblockPeer(conversation);
  }

  return (
    <div className={styles.row}>
      <CustomAvatar url={avatar} name={name} size={48} />
      <div className={styles.body}>
        <strong>{name}</strong>
        <button type="button" aria-label={`移出${name}`} onClick={() => void unblock()}>
          移出
        </button>
      </div>
    </div>
  );
});
