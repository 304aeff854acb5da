import { Destination } from "../kernel/Destination";
import type { KeptRequestKey } from "../kernel/RequestKey";
import type { EpisodeModel } from "../api/scripts/EpisodeModel";
import type { Trace } from "../posts/publish/withdrawPost";

/** What a person says about the film that they publish. */
export interface FilmForm {
  readonly title: string;
  readonly description: string;
  /** As typed, with commas between them. */
  readonly tags: string;
  readonly category: string;
  readonly isPublic: boolean;
  /** Empty until there is one. */
  readonly coverUrl: string;
}

/** A finished episode, for the page that publishes it. */
export interface EpisodeVisit {
  readonly episodeId?: string | undefined;
  /** In place of the episode's own video. */
  readonly videoUrl?: string | undefined;
  readonly episode?: Pick<
    EpisodeModel,
    "id" | "title" | "description" | "finalVideoUrl" | "thumbnailUrl"
  >;
  /** How far the form was filled in when the app was loaded anew. */
  readonly kept?: {
    readonly form: FilmForm;
    /** As it was at first, or last published. */
    readonly settled: FilmForm;
    readonly key: KeptRequestKey;
    readonly isOut?: boolean;
    readonly unanswered?: UnansweredPost | undefined;
  };
}

/** A try to publish whose answer is missing: the post may be there. */
export interface UnansweredPost {
  readonly once: string;
  readonly trace: Trace;
}

export const episodePage = new Destination<EpisodeVisit>(() => "/director/video-publish");
