import { autorun } from "mobx";
import { bestEffort } from "../../kernel/bestEffort";
import { now } from "../../kernel/clock";
import { Scope } from "../../kernel/Scope";
import { keepAwake } from "../../platform/keepAwake";
import type { VideoFeedVisit } from "../../posts/openPost";
import { recordViewStatus } from "../../posts/calls/viewRecords";
import { AnalyticsEventName } from "../../services/analytics/AnalyticsEventName";
import { analyticsQueue } from "../../services/analytics/analyticsQueue";
import type { VideoItemController } from "./VideoItemController";

const CITY_POSITION = "tab_home_city";

/** One look at a video: tells the server how long it was and how much was watched, once it has ended. */
export class VideoStay {
  readonly #scope = new Scope();
  readonly #start = now();
  /** In seconds. */
  #furthest = 0;
  #duration = 0;

  constructor(
    readonly item: VideoItemController,
    private readonly place: VideoFeedVisit["place"],
  ) {
    this.#scope.add(autorun(() => this.follow()));
    this.#scope.add(this.stayAwake());
  }

  end(): void {
    if (this.#scope.ended) return;
    this.#scope.end();
    const [furthest, duration] = [this.#furthest * 1000, this.#duration * 1000].map(Math.round);
    bestEffort(recordViewStatus(this.item.post.id, furthest!, duration!));
    this.count(duration!);
  }

  private follow(): void {
    const { position = 0, duration = 0 } = this.item.player ?? {};
    this.#furthest = Math.max(this.#furthest, position);
    this.#duration = duration || this.#duration;
  }

  /** The screen may go dark on a video that stands still. */
  private stayAwake(): () => void {
    let release: (() => void) | undefined;
    const stop = autorun(() => {
      release?.();
      release = this.item.player?.isPlaying ? keepAwake() : undefined;
    });
    return () => {
      stop();
      release?.();
    };
  }

  private count(duration: number): void {
    const { id, title } = this.item.post;
    const { position = "unknown", tagId = "", tagName = "", cityName = "" } = this.place ?? {};
    analyticsQueue.add({
      eventName: AnalyticsEventName.pageVideoDetail,
      privateParams: {
        post_id: id,
        content_title: title,
        content_type: "video",
        tag_id: tagId,
        tag_name: tagName,
        video_position: position,
        city_name: position.startsWith(CITY_POSITION) ? cityName : "",
        video_duration_ms: duration,
        start_timestamp: this.#start,
        end_timestamp: now(),
      },
    });
  }
}
