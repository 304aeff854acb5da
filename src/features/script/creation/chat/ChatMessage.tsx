import { observer } from "mobx-react-lite";
import type { ChatMessageModel } from "../../../../api/scripts/ChatMessageModel";
import { now } from "../../../../kernel/clock";
import { CustomAvatar } from "../../../../media/CustomAvatar";
import { ownFace } from "../../../../services/ownFace";
import assistantPicture from "../../../../ui/assets/ai-avatar.svg";
import { ChatBubble } from "../../../../ui/ChatBubble";
import { twoDigits } from "../../../../ui/format/twoDigits";
import { Icon } from "../../../../ui/Icon";
import type { ScriptCreationController } from "../ScriptCreationController";
import styles from "./ChatMessage.module.css";
import { CompletionCard } from "./CompletionCard";

const SILENCE_MS = 30 * 60_000;
const DAY_MS = 86_400_000;

interface Props {
  message: ChatMessageModel;
  former: ChatMessageModel | undefined;
  creation: ScriptCreationController;
}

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
  const { name, avatarUrl } = ownFace();
  const avatar = isUser ? (
    <CustomAvatar url={avatarUrl} name={name} size={32} />
  ) : (
    <img src={assistantPicture} alt="" width={32} height={32} />
  );
  return (
    <>
      <ChatBubble text={content} mine={isUser} avatar={avatar} />
      {messageType === "completion" && metadata?.showPreviewCard === true && (
        <CompletionCard title={String(metadata.scriptTitle ?? "未命名剧本")} creation={creation} />
      )}
    </>
  );
});

/** Formats a time as "09:05", "昨天 09:05" or "3月7日 09:05". */
function formatChatTime(time: Date): string {
  const clock = [time.getHours(), time.getMinutes()].map(twoDigits).join(":");
  const today = new Date(now());
  // Rounded, since a day has 23 or 25 hours when the clocks change.
  const days = Math.round((dayOf(today).getTime() - dayOf(time).getTime()) / DAY_MS);
  if (days === 0) return clock;
  if (days === 1) return `昨天 ${clock}`;
  return `${time.getMonth() + 1}月${time.getDate()}日 ${clock}`;
}

const dayOf = (time: Date) => new Date(time.getFullYear(), time.getMonth(), time.getDate());
