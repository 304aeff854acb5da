import { observer } from "mobx-react-lite";
import type { ChatMessageModel } from "../../../../api/scripts/ChatMessageModel";
import { ownFace } from "../../../../services/ownFace";
import assistantPicture from "../../../../ui/assets/ai-avatar.svg";
import { ChatBubble } from "../../../../ui/ChatBubble";
import { Icon } from "../../../../ui/Icon";
import type { ScriptCreationController } from "../ScriptCreationController";
import styles from "./ChatMessage.module.css";
import { CompletionCard } from "./CompletionCard";
import { formatChatTime } from "./formatChatTime";

const SILENCE_MS = 30 * 60_000;

interface Props {
  message: ChatMessageModel;
  former: ChatMessageModel | undefined;
  creation: ScriptCreationController;
}

/** One message, with its time when the talk begins or goes on after a while. */
export const ChatMessage = observer(({ message, former, creation }: Props) => {
  const { timestamp } = message;
  const isLater = !former || timestamp.getTime() - former.timestamp.getTime() >= SILENCE_MS;
  return (
    <div className={styles.message}>
      {isLater && <time>{formatChatTime(timestamp)}</time>}
      <Content message={message} creation={creation} />
    </div>
  );
});

const Content = observer(({ message, creation }: Omit<Props, "former">) => {
  const { messageType, content, isUser, metadata } = message;
  if (messageType === "system") return <p className={styles.note}>{content}</p>;
  if (messageType === "error")
    return (
      <p className={styles.error}>
        <Icon name="warning" size={18} />
        {content}
      </p>
    );
  const avatar = isUser ? ownFace().avatarUrl : assistantPicture;
  return (
    <>
      <ChatBubble text={content} mine={isUser} avatar={avatar || undefined} />
      {messageType === "completion" && metadata?.showPreviewCard === true && (
        <CompletionCard title={String(metadata.scriptTitle ?? "未命名剧本")} creation={creation} />
      )}
    </>
  );
});
