import type { EpisodeModel } from "../api/scripts/EpisodeModel";
import { Destination } from "../kernel/Destination";

/** The script to open. Without an id, the page begins a new one. */
export interface ScriptVisit {
  /** The script's id, used in place of `scriptId` by pages that have shown the script already. */
  readonly projectId?: string;
  readonly scriptId?: string;
}

/** The page on which a script is written, with the assistant's chat beside it. */
export const scriptPage = new Destination<ScriptVisit>(() => "/director/script-creation");

export interface ProductionVisit extends ScriptVisit {
  /** The tab to open, from 0 to 3: faces, shots, clips, film. */
  readonly initialTab?: number;
}

/** The page on which a written script is turned into pictures and videos. */
export const productionPage = new Destination<ProductionVisit>(
  () => "/director/script-post-production",
);

/** A finished episode that is to be published. */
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

/** The page on which a person offers their script in the market. */
export const offerPage = new Destination<OfferVisit>(() => "/script/upload-market");
