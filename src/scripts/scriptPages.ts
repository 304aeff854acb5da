import type { EpisodeModel } from "../api/scripts/EpisodeModel";
import { Destination } from "../kernel/Destination";

/** Without an id, `scriptPage` begins a new script. */
export interface ScriptVisit {
  /** The script's id, like `scriptId`. If it is given here, an empty chat shows no welcome. */
  readonly projectId?: string;
  readonly scriptId?: string;
}

export const scriptPage = new Destination<ScriptVisit>(() => "/director/script-creation");

export interface ProductionVisit extends ScriptVisit {
  /** The tab to open, from 0 to 3: faces, shots, clips, film. */
  readonly initialTab?: number;
}

export const productionPage = new Destination<ProductionVisit>(
  () => "/director/script-post-production",
);

export interface EpisodeVisit {
  readonly episodeId?: string | undefined;
  /** The video to publish, if it isn't the episode's own. */
  readonly videoUrl?: string | undefined;
  readonly episode?: Pick<
    EpisodeModel,
    "id" | "title" | "description" | "finalVideoUrl" | "thumbnailUrl"
  >;
}

export const episodePage = new Destination<EpisodeVisit>(() => "/director/video-publish");

export interface OfferVisit {
  readonly scriptId: string;
}

export const offerPage = new Destination<OfferVisit>(() => "/script/upload-market");
