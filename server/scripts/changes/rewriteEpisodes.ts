import { writeScenes } from "../story/writeScenes";
import { asNew } from "./addScenes";
import { type AppScript, withEpisode } from "./AppScript";
import type { Instruction } from "./Instruction";

/** "第1集重写一下": the same story in other words. */
export function rewriteEpisodes({ script, place, episodes }: Instruction): AppScript | undefined {
  if (!place) return undefined;
  const { genre = "", description: overview = "", characters: cast } = script;
  return episodes.reduce((whole, episode) => {
    const { title = "", description = "" } = episode;
    const told = JSON.stringify(whole);
    const scenes = writeScenes({ genre, overview, cast, title, description, told });
    return withEpisode(whole, episode, { scenes: scenes.map(asNew) });
  }, script);
}
