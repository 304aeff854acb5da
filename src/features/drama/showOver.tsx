/*
 * Opens the comments or the full-screen view over the feed. Both go through showOver, which gives
 * the feed a mode, waits for the overlay and then sets the feed back to watching.
 */
import type { ReactElement } from "react";
import { pages } from "../../kernel/PageStack";
import { haptics } from "../../platform/haptics";
import { CommentsSheet, type CommentsStart } from "./components/CommentsSheet";
import { DramaFullscreenOverlay } from "./components/DramaFullscreenOverlay";
import type { DramaController, FeedMode } from "./DramaController";
import type { VideoItemController } from "./VideoItemController";

export const showComments = (
  feed: DramaController,
  item: VideoItemController,
  start: CommentsStart,
) => showOver(feed, "commenting", <CommentsSheet item={item} start={start} />);

export const showFullscreen = (feed: DramaController, item: VideoItemController) =>
  showOver(feed, "fullscreen", <DramaFullscreenOverlay item={item} />);

/** The video goes on meanwhile, and gives way as the mode says. */
async function showOver(feed: DramaController, mode: FeedMode, overlay: ReactElement) {
  haptics.light();
  feed.setMode(mode);
  await pages.openOverlay(overlay);
  // Runs once the promise of openOverlay is fulfilled. The mode from before is not remembered: the
  // feed returns to "watching" in any case.
  feed.setMode("watching");
}
