/*
 * Draws the video feed as a vertical pager and opens comments or fullscreen over it. The
 * controller decides what each index shows, and an index without an item gets the login wall. The
 * feed's mode ties the parts together: in any mode but "watching" the pager may not turn and the
 * bar is hidden.
 */
import { observer } from "mobx-react-lite";
import { type ReactElement, useEffect, useEffectEvent } from "react";
import { session } from "../../api/Session";
import { usePage, usePageController, usePageEvents } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import type { DramaVisit } from "../../posts/openPost";
import { haptics } from "../../platform/haptics";
import { FingerPager } from "../../ui/FingerPager";
import { GradientButton } from "../../ui/GradientButton";
import { Icon } from "../../ui/Icon";
import { CommentsSheet, type CommentsStart } from "./components/CommentsSheet";
import { DramaFullscreenOverlay } from "./components/DramaFullscreenOverlay";
import { DramaController, type FeedMode } from "./DramaController";
import styles from "./DramaPage.module.css";
import { VideoItem } from "./VideoItem";
import type { VideoItemController } from "./VideoItemController";

const COMMENTS_AFTER_MS = 450;

export const DramaPage = observer((visit: DramaVisit) => {
  const page = usePage();
  // The controller is given the way to leave, so it can remove this very page without knowing the
  // page stack.
  const feed = usePageController(() => new DramaController(visit, () => pages.remove(page)));
  usePageEvents({ covered: feed.cover, uncovered: feed.uncover });

  // Holds a mode for the life of an overlay: it is set before the overlay opens, and the end of
  // the wait brings back "watching", and with it turning and the bar.
  async function showIn(mode: FeedMode, overlay: ReactElement) {
    haptics.light();
    feed.setMode(mode);
    await pages.openOverlay(overlay);
    feed.setMode("watching");
  }

  const showComments = (item: VideoItemController, start: CommentsStart) =>
    showIn("commenting", <CommentsSheet item={item} start={start} />);

  // As an effect event this sees the video that is current when the time is up, while the effect
  // below depends on the feed alone and does not restart its timer at every rendering. A visit
  // that asks for no comments opens nothing.
  const showWantedComments = useEffectEvent(() => {
    const start = visit.comments?.isWriting ? "input" : "comments";
    if (feed.current && visit.comments) void showComments(feed.current, start);
  });
  // By then the person has seen which video it is.
  useEffect(() => feed.scope.after(COMMENTS_AFTER_MS, () => showWantedComments()), [feed]);

  function build(index: number) {
    const item = feed.itemAt(index);
    // With 5 free videos a guest has the pages 0 to 5, and for 5 the controller gives no item.
    if (!item) return <GuestWall />;
    // Only the video at the feed's index takes on the current mode; its neighbours are drawn as if
    // watched normally.
    return (
      <VideoItem
        item={item}
        visit={visit}
        mode={index === feed.index ? feed.mode : "watching"}
        onComments={(start) => void showComments(item, start)}
        onFullscreen={() => void showIn("fullscreen", <DramaFullscreenOverlay item={item} />)}
      />
    );
  }

  return (
    <main className={styles.page}>
      <FingerPager
        axis="y"
        index={feed.index}
        count={feed.pageCount}
        mayTurn={() => feed.mode === "watching"}
        onTurn={feed.turnTo}
        onAim={feed.headFor}
        build={build}
      />
      <header className={styles.bar} hidden={feed.mode !== "watching"}>
        <button type="button" aria-label="返回" onClick={() => void pages.back()}>
          <Icon name="back" />
        </button>
        <button type="button" aria-label="搜索" onClick={() => void pages.open("/search")}>
          <Icon name="search" />
        </button>
      </header>
    </main>
  );
});

/**
 * Once the session is authenticated, isWalled is false and the same index can hold a video.
 */
const GuestWall = () => (
  <div className={styles.wall}>
    <p>登录后查看更多精彩内容</p>
    <GradientButton onClick={() => void session.login()}>立即登录</GradientButton>
  </div>
);
