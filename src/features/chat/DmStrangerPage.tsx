/*
 * Lists the conversations in the repository's lockedStrangers on the shared conversations page.
 * Tapping a row opens the chat, and the end text appears once there are rows.
 */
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

const Stranger = ({ conversation }: RowProps) => (
  <ConversationRow conversation={conversation} onTap={openChat} />
);
