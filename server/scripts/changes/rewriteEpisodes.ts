import { Refusal } from "../../Refusal";
import { writeScenes } from "../story/writeScenes";
import { asNew } from "./addScenes";
import { type AppScript, withEpisode } from "./AppScript";
import type { Instruction } from "./Instruction";

/** Each episode is compared with the whole script, and the server answers nobody else meanwhile. */
const MOST_AT_ONCE = 100;

/** "第1集重写一下": the same story in other words. */
export function rewriteEpisodes({ script, place, episodes }: Instruction): AppScript | undefined {
  if (!place) return undefined;
  if (episodes.length > MOST_AT_ONCE)
    throw new Refusal(422, `一次最多重写 ${MOST_AT_ONCE} 集，比如：重写前${MOST_AT_ONCE}集`);
  const { genre = "", description: overview = "", characters: cast } = script;
  return episodes.reduce((whole, episode) => {
    const { title = "", description = "" } = episode;
    const told = JSON.stringify(whole);
    const scenes = writeScenes({ genre, overview, cast, title, description, told });
    return withEpisode(whole, episode, { scenes: scenes.map(asNew) });
  }, script);
}
