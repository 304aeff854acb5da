/*
 * Lays the video feed out as a vertical pager, with a bar on top and a refresh spinner behind it.
 * The controller holds the index, the mode and the items; the pager reports swipes and pulls to it
 * and asks `build` for the page at an index. Swiping and the top bar are available only in the
 * "watching" mode, so open comments or fullscreen keep the feed in place.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useEffectEvent } from "react";
import { session } from "../../api/Session";
import { usePage, usePageController, usePageEvents } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import type { VideoFeedVisit } from "../../posts/openPost";
import type { Post } from "../../posts/Post";
import { BackButton } from "../../ui/BackButton";
import { FingerPager } from "../../ui/FingerPager";
import { GradientButton } from "../../ui/GradientButton";
import { Icon } from "../../ui/Icon";
import { Spinner } from "../../ui/Spinner";
import { VideoFeedController } from "./VideoFeedController";
import styles from "./VideoFeedPage.module.css";
import { showComments } from "./showOver";
import { VideoItem } from "./VideoItem";

const COMMENTS_AFTER_MS = 450;

export const VideoFeedPage = observer((visit: VideoFeedVisit) => {
  const page = usePage();
  const feed = usePageController(() => new VideoFeedController(visit, page));
  // Covering the page stops the loading of neighbours and releases all items but the current one;
  // `settle` activates that one again.
  usePageEvents({ covered: feed.cover, uncovered: feed.settle });

  const post = feed.current?.post;
  // Runs for each new video on show, so that a reload returns to that video and not to the one
  // first opened.
  useEffect(() => {
    if (post) pages.keep(page, afterReload(visit, post));
  }, [page, visit, post]);

  const showWantedComments = useEffectEvent(() => {
    const start = visit.comments?.isWriting ? "input" : "comments";
    if (feed.current && visit.comments) void showComments(feed, feed.current, start);
  });
  // `after` returns the function that cancels the timer, which React then calls as this effect's
  // cleanup.
  useEffect(() => feed.scope.after(COMMENTS_AFTER_MS, () => showWantedComments()), [feed]);

  // For a guest with 20 videos, the pager counts 6 pages: indexes 0 to 4 give videos, and 5 has no
  // item and becomes the wall. The key gives another post at the same index a fresh view.
  function build(index: number) {
    const item = feed.itemAt(index);
    return item ? <VideoItem key={item.post.id} feed={feed} item={item} /> : <GuestWall />;
  }

  return (
    <main className={styles.page}>
      {/* Lies behind the videos until a refresh runs, and shows when a finger pulls the first one down. */}
      {feed.playlist.refresh && (
        <span
          className={styles.refreshing}
          data-running={feed.isRefreshing}
          aria-hidden={!feed.isRefreshing}
        >
          <Spinner size={24} label="正在刷新" />
        </span>
      )}
      <FingerPager
        axis="y"
        index={feed.index}
        count={feed.pageCount}
        mayTurn={() => feed.mode === "watching"}
        onTurn={feed.turnTo}
        onAim={feed.headFor}
        onPullDown={() => void feed.refresh()}
        onPullUp={feed.lookForMore}
        build={build}
      />
      <header className={styles.bar} hidden={feed.mode !== "watching"}>
        <BackButton />
        <button type="button" aria-label="搜索" onClick={search}>
          <Icon name="search" />
        </button>
      </header>
    </main>
  );
});

/**
 * Goes back if the search page lies right below, so that the two pages don't pile up in turn.
 */
const search = () =>
  void (pages.previousRoute === "/search" ? pages.back() : pages.open("/search"));

/** A reload loses the list that the video came from, so related videos take its place. */
function afterReload(visit: VideoFeedVisit, post: Post): Partial<VideoFeedVisit> {
  // `left` and `comments` aren't carried over. A visit without a sequel stays without one.
  const { place, isFromCircle, isFromAuthor, sequel } = visit;
  return { post, place, isFromCircle, isFromAuthor, sequel: sequel && { kind: "related" } };
}

const GuestWall = () => (
  <article className={styles.wall} tabIndex={-1}>
    <p>登录后查看更多精彩内容</p>
    <GradientButton onClick={() => void session.login()}>立即登录</GradientButton>
  </article>
);
