import type { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";

export const hasScenes = ({ scenes }: EpisodeModel): boolean => scenes.length > 0;

export const isFullyWritten = ({ episodes }: ScriptModel): boolean =>
  episodes.length > 0 && episodes.every(hasScenes);

/** What pictures and videos can't be made without; empty once nothing is missing. */
export function missingForProduction({ characters, episodes }: ScriptModel): string {
  if (characters.length === 0 && episodes.length === 0) return "请先生成剧本";
  const missing = [
    characters.length === 0 && "角色",
    episodes.length === 0 && "剧集",
    episodes.length > 0 && !episodes.some(hasScenes) && "至少一个剧集的场景",
  ].filter(Boolean);
  return missing.length > 0 ? `请先完成${missing.join("、")}的生成` : "";
}

/** Whether there is anything of it yet besides the chat. */
export const isBegun = ({ title, characters, episodes }: ScriptModel): boolean =>
  title !== "" || characters.length > 0 || episodes.length > 0;
