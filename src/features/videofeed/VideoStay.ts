/*
 * Measures one stay on a video, from construction to end, and reports it to analytics. While it
 * lasts, the screen is kept awake whenever the item's player is playing. The owner must call end,
 * which stops both the wake lock and the measuring before the event is queued.
 */
import { autorun } from "mobx";
import { now } from "../../kernel/clock";
import { Scope } from "../../kernel/Scope";
import { keepAwake } from "../../platform/keepAwake";
import type { VideoFeedVisit } from "../../posts/openPost";
import { WatchProgress } from "../../posts/WatchProgress";
import { analyticsQueue } from "../../services/analytics/analyticsQueue";
import { listParams } from "../../services/analytics/PostCardAnalytics";
import type { VideoItemController } from "./VideoItemController";

/** The time during which a video is on show. */
export class VideoStay {
  readonly #scope = new Scope();
  readonly #start = now();
  readonly #look: WatchProgress;

  constructor(
    readonly item: VideoItemController,
    private readonly place: VideoFeedVisit["place"],
  ) {
    this.#look = new WatchProgress(item.post.id, () => item.player);
    this.#scope.add(this.stayAwake());
  }

  end(): void {
    // A second call returns here, so a stay is counted once.
    if (this.#scope.ended) return;
    this.#scope.end();
    this.#look.end();
    this.count(this.#look.durationMs);
  }

  private stayAwake(): () => void {
    let release: (() => void) | undefined;
    const stop = autorun(() => {
      // Runs again whenever the player or its isPlaying changes. The earlier hold is let go first,
      // so at most one is held.
      release?.();
      release = this.item.player?.isPlaying ? keepAwake() : undefined;
    });
    return () => {
      // Stops the reaction first, so that it can't take a new hold after the last release.
      stop();
      release?.();
    };
  }

  private count(duration: number): void {
    const { id, title } = this.item.post;
    const { place = { position: "unknown" } } = this;
    analyticsQueue.add({
      eventName: "page_video_detail",
      privateParams: {
        post_id: id,
        content_title: title,
        content_type: "video",
        video_position: place.position,
        ...listParams(place),
        video_duration_ms: duration,
        start_timestamp: this.#start,
        end_timestamp: now(),
      },
    });
  }
}
