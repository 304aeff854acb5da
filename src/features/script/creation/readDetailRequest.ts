import type { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import { EPISODES, episodesInText } from "./episodesInText";
import { hasScenes } from "./scriptProgress";

/** What somebody wants who asks for an episode's details. */
export type DetailRequest =
  /** The scenes of all episodes that have none. */
  | { readonly kind: "all" }
  /** Scenes for this one. `sought` is the number that they named, if no episode has that. */
  | {
      readonly kind: "missing";
      readonly episode: EpisodeModel;
      readonly sought?: number | undefined;
    }
  | { readonly kind: "rewrite"; readonly episode: EpisodeModel }
  /** They name an episode, but perhaps not to have that one written. */
  | { readonly kind: "unclear" }
  /** Something else about what is written, which is to stay. */
  | { readonly kind: "change" }
  /** There is nothing to write. */
  | { readonly kind: "none"; readonly sought?: number | undefined };

const BATCH = /批量|多集|所有|全部|一起/;
const ANEW = /重写|重新(写|生成|来)|重来|再写一遍/;
const SPARED = /除了|除第|(不要|不用|不必|别)再?(重|动|改|写)/;
const SCENE = /第?[\d一二两三四五六七八九十]+个?(场|幕)|[这那]一?场|最后一?场/;

/** What people say to have scenes written, around what these are to be like. */
const ASKING = new RegExp(
  String.raw`${EPISODES.source}|[一二两三四五六七八九十]+\s*[集话]|下一?[集话]|每集|分集|剧集|${BATCH.source}|继续|接着|生成|创作|细化|写|请|麻烦|帮[我忙]|给我|我?想?要|详细|完整|剧本|内容|场景|对[话白]|一下|都|[的把和吧了]|[\p{P}\s]`,
  "gu",
);

export function readDetailRequest(text: string, episodes: readonly EpisodeModel[]): DetailRequest {
  const numbers = episodesInText(text);
  const named = episodes.filter(({ episodeNumber }) => numbers.includes(episodeNumber));
  const next = episodes.find((episode) => !hasScenes(episode));
  const isWritten = named.length > 0 ? named.every(hasScenes) : !next;
  if (isWritten && isAboutMore(text)) return { kind: "change" };
  if (BATCH.test(text)) return { kind: "all" };
  if (numbers.length > 1 || (numbers.length > 0 && SPARED.test(text))) return { kind: "unclear" };
  const [episode] = named;
  // Only an episode that is named is written anew.
  if (episode) return { kind: isWritten ? "rewrite" : "missing", episode };
  const [sought] = numbers;
  return next ? { kind: "missing", episode: next, sought } : { kind: "none", sought };
}

/** Whether somebody wants scenes to be different, and not only that there be some, or others. */
const isAboutMore = (text: string) =>
  SCENE.test(text) || (!ANEW.test(text) && text.replace(ASKING, "") !== "");
