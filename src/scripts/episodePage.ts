import { Destination } from "../kernel/Destination";
import type { EpisodeModel } from "../api/scripts/EpisodeModel";

/** A finished episode, for the page that publishes it. */
export interface EpisodeVisit {
  readonly episodeId?: string | undefined;
  /** In place of the episode's own video. */
  readonly videoUrl?: string | undefined;
  readonly episode?: Pick<
    EpisodeModel,
    "id" | "title" | "description" | "finalVideoUrl" | "thumbnailUrl"
  >;
}

export const episodePage = new Destination<EpisodeVisit>(() => "/director/video-publish");
