/*
 * Opens the comments or the fullscreen view over the feed and keeps the feed's mode in step. Both
 * go through `showOver`, which sets the mode before the overlay opens and goes back to "watching"
 * when the promise of `openOverlay` resolves.
 */
import type { ReactElement } from "react";
import { pages } from "../../kernel/PageStack";
import { haptics } from "../../platform/haptics";
import { CommentsSheet, type CommentsStart } from "./components/CommentsSheet";
import { FullscreenOverlay } from "./components/FullscreenOverlay";
import type { VideoFeedController, FeedMode } from "./VideoFeedController";
import type { VideoItemController } from "./VideoItemController";

export const showComments = (
  feed: VideoFeedController,
  item: VideoItemController,
  start: CommentsStart,
) =>
  showOver(
    feed,
    "commenting",
    <CommentsSheet item={item} start={start} onDrag={feed.dragComments} />,
  );

export const showFullscreen = (feed: VideoFeedController) =>
  showOver(feed, "fullscreen", <FullscreenOverlay feed={feed} />);

async function showOver(feed: VideoFeedController, mode: FeedMode, overlay: ReactElement) {
  haptics.light();
  // Set before the overlay is opened, so that the feed is already in the new mode when the overlay
  // first renders.
  feed.setMode(mode);
  await pages.openOverlay(overlay);
  feed.setMode("watching");
}
