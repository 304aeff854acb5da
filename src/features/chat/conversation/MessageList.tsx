/*
 * Draws a chat as a scroller whose position 0 is the newest end, with negative scrollTop further
 * up. Blocks arrive from the controller once a frame, and DrawnMessages decides from the scrolled
 * distance which of them get bubbles and which become empty boxes. Each drawn block reports its
 * height back, so that its box later takes the same room. Separate observers load older pages and
 * mark the chat as read.
 */
import { observer } from "mobx-react-lite";
import { memo, type RefObject, type UIEvent, useLayoutEffect, useRef, useState } from "react";
import { flushSync } from "react-dom";
import { type DmMessage, wordsOf } from "../../../chat/DmMessage";
import { usePage } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { Approach } from "../../../ui/Approach";
import { LoadingView } from "../../../ui/LoadingView";
import { LoadFailed } from "../../../ui/NoData";
import { SpokenNews } from "../../../ui/SpokenNews";
import { Spinner } from "../../../ui/Spinner";
import type { DmChatController } from "./DmChatController";
import { DrawnMessages } from "./DrawnMessages";
import { DmMessageBubble } from "./DmMessageBubble";
import { keyOf, type MessageBlock } from "./MessageBlock";
import styles from "./MessageList.module.css";
import { useFrameValue } from "./useFrameValue";

const STEP_PIXELS = 300;
const NEWEST_EDGE = "24px";

interface BlockProps {
  chat: DmChatController;
  stretch: DrawnMessages;
  block: MessageBlock;
  /** Undefined while the block's messages are drawn. */
  emptyHeight: number | undefined;
}

interface ReadMarkProps {
  chat: DmChatController;
  newestDrawn: DmMessage | undefined;
}

export const MessageList = observer(({ chat }: { chat: DmChatController }) => {
  const scroller = useRef<HTMLDivElement>(null);
  // One instance lives as long as the list. New measurements don't cause a render; the next one
  // reads them.
  const [stretch] = useState(() => new DrawnMessages());
  const [distance, setDistance] = useState(0);
  const blocks = useFrameValue(() => chat.blocks);
  const emptyHeights = stretch.emptyHeights(distance, blocks);
  const newest = blocks.at(-1)?.messages.at(-1);
  const newestKey = newest && keyOf(newest);
  const isSending = newest?.status === "sending";
  // Must stay above the next effect, since layout effects run in order. The other way round, its
  // scrollBy would interrupt the smooth scroll to a message being sent.
  useReadingPlace(scroller, newestKey);

  useLayoutEffect(() => {
    if (newestKey && isSending) showNewest(scroller.current!);
    // Doesn't scroll when only the status changes.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [newestKey]);

  function follow({ currentTarget }: UIEvent) {
    // Steps keep most scroll events from causing a render: a scrollTop of -700 gives step 2, thus
    // 600, and the state stays equal until the next step. Rounding is off by at most 150 pixels,
    // which the margin in DrawnMessages absorbs.
    const step = Math.round(-currentTarget.scrollTop / STEP_PIXELS);
    // Updates within this frame, since a change of height between two frames would make the list jump.
    flushSync(() => setDistance(step * STEP_PIXELS));
  }

  // Loading and failure take the whole view only while there are no messages, so a later failure
  // doesn't hide what is already shown.
  if (!newest && chat.latest === "loading") return <LoadingView />;
  if (!newest && chat.latest === "failed")
    return <LoadFailed error={chat.failure} onRetry={() => void chat.load()} />;

  // The changing key mounts a new Approach after each older page, so that it can report being seen
  // again even if it never left the screen. Only the other person's newest message is handed to
  // SpokenNews.
  return (
    <div ref={scroller} className={styles.scroller} onTouchMove={closeKeyboard} onScroll={follow}>
      <div className={styles.content} role="feed" aria-busy={chat.older === "loading"}>
        <Approach
          key={`${chat.olderPages} ${chat.conversation?.hasOlder}`}
          edge="top"
          reach="100vh"
          onSeen={() => void chat.loadOlder()}
        />
        <OlderState chat={chat} />
        {!newest && <p className={styles.none}>还没有消息，打个招呼吧～</p>}
        {blocks.map((block, index) => (
          <Block
            key={block.key}
            chat={chat}
            stretch={stretch}
            block={block}
            emptyHeight={emptyHeights[index]}
          />
        ))}
        <ReadMark chat={chat} newestDrawn={newest} />
      </div>
      <SpokenNews>
        {newest && !chat.isOwn(newest) && (
          <span key={newestKey}>{`${chat.peer.name}：${wordsOf(newest)}`}</span>
        )}
      </SpokenNews>
    </div>
  );
});

/**
 * The memo works because blocksOf keeps unchanged blocks as the same objects and emptyHeight stays
 * undefined while a block is drawn. Scrolling thus renders just the blocks that become empty or
 * drawn.
 */
const Block = memo(({ chat, stretch, block, emptyHeight }: BlockProps) => {
  const box = useRef<HTMLDivElement>(null);
  const { key, messages, previous } = block;
  const isDrawn = emptyHeight === undefined;

  // Measures only while the bubbles are there. An empty box would report its own fixed height, and
  // an assumed height would then be stored as a measured one.
  useLayoutEffect(() => {
    if (!isDrawn) return;
    const watch = new ResizeObserver(([size]) => stretch.measure(key, size!.contentRect.height));
    watch.observe(box.current!);
    return () => watch.disconnect();
  }, [stretch, key, isDrawn]);

  return (
    <div ref={box} style={{ height: emptyHeight }}>
      {isDrawn &&
        messages.map((message, index) => (
          <DmMessageBubble
            key={keyOf(message)}
            chat={chat}
            message={message}
            previous={index > 0 ? messages[index - 1] : previous}
          />
        ))}
    </div>
  );
});

const ReadMark = observer(({ chat, newestDrawn }: ReadMarkProps) => {
  const page = usePage();
  const isOnShow = pages.isInFront && pages.top === page;
  // The blocks lag behind the chat by up to a frame. Without this comparison, a message that isn't
  // in the list yet could be marked as read.
  const isDrawn = chat.newestMessage === newestDrawn;
  if (!isOnShow || !isDrawn || !chat.conversation?.mayBeUnread) return null;
  return <Approach reach={NEWEST_EDGE} onSeen={() => chat.markRead()} />;
});

const OlderState = observer(({ chat }: { chat: DmChatController }) => {
  if (chat.older === "failed")
    return (
      <button type="button" className={styles.older} onClick={() => void chat.loadOlder()}>
        历史消息加载失败，请稍后重试
      </button>
    );
  if (!chat.conversation?.hasOlder) return null;
  return (
    <p className={styles.older}>
      <Spinner size={18} />
    </p>
  );
});

/**
 * Glides over less than two heights of the scroller and jumps over longer ways. With a height of
 * 700, a distance of 1300 is smooth and 1400 is instant.
 */
function showNewest(scroller: HTMLElement) {
  const isNear = -scroller.scrollTop < scroller.clientHeight * 2;
  scroller.scrollTo({ top: 0, behavior: isNear ? "smooth" : "instant" });
}

function closeKeyboard() {
  if (document.activeElement instanceof HTMLTextAreaElement) document.activeElement.blur();
}

const isHeldByBrowser = CSS.supports("overflow-anchor", "auto");

function useReadingPlace(
  scroller: RefObject<HTMLElement | null>,
  newestKey: string | undefined,
): void {
  const formerKey = useRef(newestKey);

  // Needs the rows of both the former and the new newest message in the document, and does nothing
  // if either is missing. The key is stored before the early return, so the next run compares with
  // this message in any case.
  useLayoutEffect(() => {
    const rowOf = (key = "") => scroller.current?.querySelector(`[data-key="${CSS.escape(key)}"]`);
    const [former, newest] = [rowOf(formerKey.current), rowOf(newestKey)];
    formerKey.current = newestKey;
    if (isHeldByBrowser || !former || !newest || scroller.current!.scrollTop >= 0) return;
    // If a new message adds 80 pixels below, the former row has moved up by 80. Scrolling from
    // -500 to -580 brings it back. At position 0 the list follows the newest message instead.
    const growth = newest.getBoundingClientRect().bottom - former.getBoundingClientRect().bottom;
    scroller.current!.scrollBy(0, -growth);
  }, [scroller, newestKey]);
}
