import type { Project } from "../../../api/scripts/projects";

type Counts = Pick<Project, "characterCount" | "episodeCount" | "emptyEpisodeCount">;

/** What a script still needs before pictures can be made of it. */
export function missingParts({
  characterCount,
  episodeCount,
  emptyEpisodeCount,
}: Counts): string[] {
  const missing = characterCount === 0 ? ["角色"] : [];
  if (episodeCount === 0) return [...missing, "剧集"];
  return emptyEpisodeCount > 0 ? [...missing, "场景"] : missing;
}
