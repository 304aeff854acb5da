/*
 * Describes a script on the market and derives shorter forms of it: a list entry with counts
 * instead of contents, and a preview of the first episode. The contents have no fixed shape, so
 * the functions read them through `recordsIn`, which turns anything unexpected into an empty list.
 */
import type { Ware } from "./Market";

type Content = Readonly<Record<string, unknown>>;

const LINES_TO_READ = 2;
const LONGEST_PREVIEW = 300;

export interface MarketScript extends Ware {
  readonly title: string;
  readonly description: string;
  readonly genre: string;
  readonly tags: readonly string[];
  readonly coverUrl?: string | undefined;
  readonly content: Content;
  /** The id of the author's own script from which the offer was made. */
  readonly projectId?: string | undefined;
  readonly rating: number;
  readonly ratingCount: number;
  readonly downloadCount: number;
  readonly viewCount: number;
  readonly createdAt: number;
  readonly updatedAt: number;
}

export type ListedScript = Omit<MarketScript, "content"> & {
  readonly episodeCount: number;
  readonly characterCount: number;
};

/**
 * Builds the shape of `ListedScript` inside the database, so the contents need not be loaded. Keep
 * it in step with `listed`, which does the same for a script in memory. `ifnull` covers contents
 * without such a list.
 */
export const LISTED = `json_set(json_remove(body, '$.content'),
  '$.episodeCount', ifnull(json_array_length(body, '$.content.episodes'), 0),
  '$.characterCount', ifnull(json_array_length(body, '$.content.characters'), 0))`;

export const listed = ({ content, ...script }: MarketScript): ListedScript => ({
  ...script,
  episodeCount: recordsIn(content.episodes).length,
  characterCount: recordsIn(content.characters).length,
});

export type ScriptText = Pick<
  MarketScript,
  "title" | "description" | "genre" | "tags" | "coverUrl" | "content"
>;

export type ScriptDetails = ScriptText & Pick<MarketScript, "projectId" | "isPublic" | "price">;

/** A text that was on offer before, kept for those who had ordered it. */
export interface FormerText {
  readonly id: string;
  readonly scriptId: string;
  readonly orderIds: readonly string[];
  readonly text: ScriptText;
}

export function previewOf({ content }: MarketScript) {
  const first = recordsIn(content.episodes)[0];
  return {
    characters: recordsIn(content.characters).map(({ name, description, role, tags }) => ({
      name,
      description,
      role,
      tags,
    })),
    first_episode: first && {
      title: first.title,
      scene_count: recordsIn(first.scenes).length,
      preview: beginningOf(first),
    },
  };
}

function beginningOf(episode: Content): string {
  const [scene] = recordsIn(episode.scenes);
  const lines = recordsIn(scene?.dialogues)
    .slice(0, LINES_TO_READ)
    .map(({ characterName, content }) => [characterName, content].filter(Boolean).join("："));
  // The empty string survives the filter and sets a blank line between episode and scene. If there
  // is no description before it, `trim` takes it away.
  const beginning = [episode.description, "", scene?.description, ...lines]
    .filter((line) => line !== undefined)
    .join("\n")
    .trim();
  return beginning.length > LONGEST_PREVIEW ? `${beginning.slice(0, LONGEST_PREVIEW)}…` : beginning;
}

/**
 * The second condition drops null, whose type is also "object".
 */
function recordsIn(value: unknown): Content[] {
  return Array.isArray(value) ? value.filter((item) => typeof item === "object" && item) : [];
}
