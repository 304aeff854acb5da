/*
 * Inserts a moment into an episode, as a sentence in its description and, if the episode already
 * has scenes, as a new scene at the same point.
 */
import { sentencesOf } from "../story/sentencesOf";
import { type Moment, taleOf } from "../story/tales";
import { ideaOf, type Player, playersIn, teller } from "../story/teller";
import { isSceneOf } from "../story/writeScenes";
import { type AppScript, withEpisode } from "./AppScript";
import { asNew } from "./asNew";
import type { Spot } from "./spotFor";

export function addMoment(
  script: AppScript,
  { episode, index }: Spot,
  moment: Moment,
  cast?: readonly Player[],
): AppScript {
  const { scene, tell } = tellerFor(script, cast ?? playersIn(moment.own ?? "", script.characters));
  const { scenes, description = "" } = episode;
  const event = moment.own ?? tell(moment.gist);
  const events = sentencesOf(description);
  // In a written episode, the sentence goes before the one that belongs to the scene now at
  // `index`. At the end there is no such scene, so the result is -1 and the sentence is appended.
  // Without scenes, `index` counts sentences.
  const next =
    scenes.length > 0
      ? events.findIndex((each) => scenes[index] && isSceneOf(each, scenes[index]))
      : index;
  return withEpisode(script, episode, {
    description: next < 0 ? description + event : events.toSpliced(next, 0, event).join(""),
    scenes:
      scenes.length > 0 ? scenes.toSpliced(index, 0, asNew(scene(moment, index + 1))) : scenes,
  });
}

export const tellerFor = (
  { genre = "", description = "", characters }: AppScript,
  cast: readonly Player[] = characters,
) => teller(taleOf(genre), ideaOf(description), cast);
