import type { Project } from "../../api/scripts/projects";

type Size = Pick<Project, "characterCount" | "episodeCount" | "sceneCount">;

export function missingForProduction({ characterCount, episodeCount, sceneCount }: Size): string {
  if (characterCount === 0 && episodeCount === 0) return "请先生成剧本";
  const missing = [
    characterCount === 0 && "角色",
    episodeCount === 0 && "剧集",
    episodeCount > 0 && sceneCount === 0 && "至少一个剧集的场景",
  ].filter(Boolean);
  return missing.length > 0 ? `请先完成${missing.join("、")}的生成` : "";
}
