import { observer } from "mobx-react-lite";
import { ConversationRow } from "../../chat/list/ConversationRow";
import { openChat } from "../../chat/list/openChat";
import { ConversationsPage, type RowProps } from "./ConversationsPage";

export function DmStrangerPage() {
  return (
    <ConversationsPage
      title="陌生人消息"
      emptyText="暂无陌生人消息"
      endText="暂时没有更多了～"
      choose={({ lockedStrangers }) => lockedStrangers}
      Row={Stranger}
    />
  );
}

const Stranger = observer(({ conversation, repository }: RowProps) => {
  function open() {
    repository.markRead(conversation);
    openChat(conversation);
  }
  return <ConversationRow conversation={conversation} onTap={open} />;
});
