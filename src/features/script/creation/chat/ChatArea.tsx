import { observer } from "mobx-react-lite";
import { Fragment, useEffect, useLayoutEffect, useRef, useState } from "react";
import { useKeyboardHeight } from "../../../../platform/useKeyboardHeight";
import { Icon } from "../../../../ui/Icon";
import { NoData } from "../../../../ui/NoData";
import type { ScriptCreationController, Studio } from "../ScriptCreationController";
import styles from "./ChatArea.module.css";
import { ChatInput } from "./ChatInput";
import { ChatMessage } from "./ChatMessage";
import { SpokenAnswer } from "./SpokenAnswer";
import { TypingSign } from "./TypingSign";

/** If the end of the chat is at least this many pixels away, a button offers to scroll there. */
const FAR = 200;

interface Props {
  creation: ScriptCreationController;
  studio: Studio;
}

export const ChatArea = observer(({ creation, studio }: Props) => {
  const scroller = useRef<HTMLDivElement>(null);
  const [isFar, setFar] = useState(false);
  const hadFocus = useRef(false);
  const keyboardHeight = useKeyboardHeight();
  const { messages } = creation;
  const { tasks, lastRequest } = studio.assistant;
  const { unanswered } = lastRequest;
  const { lastChange } = studio.work;

  function scrollToBottom(behavior: ScrollBehavior = "smooth") {
    scroller.current!.scrollTo({ top: scroller.current!.scrollHeight, behavior });
  }

  useLayoutEffect(() => scrollToBottom("instant"), [keyboardHeight]);
  useEffect(() => scrollToBottom(), [messages.length, tasks.underWay.length, unanswered]);

  /** Gives the focus to the button that takes the former one's place below a newer message. */
  function passFocusOn(button: HTMLButtonElement) {
    if (hadFocus.current) button.focus();
    return () => void (hadFocus.current = button === document.activeElement);
  }

  function measure() {
    const { scrollHeight, scrollTop, clientHeight } = scroller.current!;
    setFar(scrollHeight - scrollTop - clientHeight >= FAR);
  }

  return (
    <section className={styles.area} aria-label="对话">
      <div ref={scroller} className={styles.scroller} onScroll={measure}>
        <div className={styles.column}>
          {messages.length === 0 && (
            <NoData text={"开始你的剧本创作之旅\n与AI助手对话，创作属于你的精彩剧本"} />
          )}
          {messages.map((message, index) => (
            <Fragment key={message.id}>
              <ChatMessage message={message} former={messages[index - 1]} creation={creation} />
              {message.id === lastChange?.messageId && tasks.underWay.length === 0 && (
                <button
                  ref={passFocusOn}
                  type="button"
                  className={styles.retry}
                  aria-busy={studio.assistant.isWriting}
                  onClick={() => void studio.assistant.takeBack()}
                >
                  {lastChange.isTakenBack ? "恢复" : "撤销"}
                </button>
              )}
            </Fragment>
          ))}
          <TypingSign assistant={studio.assistant} />
          {unanswered && (
            <button
              type="button"
              className={styles.retry}
              onClick={() => void studio.assistant.retry()}
            >
              <Icon name="refresh" size={16} />
              重试
            </button>
          )}
        </div>
      </div>
      <SpokenAnswer assistant={studio.assistant} />
      {isFar && (
        <button
          type="button"
          className={styles.down}
          aria-label="回到最新消息"
          onClick={() => scrollToBottom()}
        >
          <Icon name="chevronRight" size={20} />
        </button>
      )}
      <ChatInput creation={creation} studio={studio} />
      <div style={{ height: keyboardHeight }} />
    </section>
  );
});
