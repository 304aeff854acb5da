/*
 * Draws one conversation in a list, with its latest message, time and unread mark.
 */
import { observer } from "mobx-react-lite";
import { CustomAvatar } from "../../media/CustomAvatar";
import type { DmConversation } from "../DmConversation";
import { dmFormatTime } from "../dmFormatTime";
import { previewOf } from "../DmMessage";
import { ListRow } from "../../ui/ListRow";

interface Props {
  conversation: DmConversation;
  onTap: (conversation: DmConversation) => void;
}

export const ConversationRow = observer(({ conversation, onTap }: Props) => {
  // Read inside the observer, so a new message redraws this row without the parent having to
  // change. Without a message, the time is empty.
  const { peer, latestMessage, unreadCount } = conversation;
  return (
    <ListRow
      picture={<CustomAvatar url={peer.avatar} name={peer.name} size={44} />}
      title={peer.name}
      text={previewOf(latestMessage)}
      time={dmFormatTime(latestMessage?.createdAt)}
      hasUnread={unreadCount > 0}
      onTap={() => onTap(conversation)}
    />
  );
});
