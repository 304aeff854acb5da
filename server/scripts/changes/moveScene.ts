/*
 * Moves a scene to the beginning or the end of an episode, together with the sentences of the
 * description that tell of it. The scene is found by what happens in it, or by its number, with
 * the target in another episode or in its own. The three ways meet in moved, where an empty edge
 * means the end.
 */
import { readNumber } from "../story/numbers";
import { sentencesOf } from "../story/sentencesOf";
import { isSceneOf } from "../story/writeScenes";
import { type AppEpisode, type AppScene, type AppScript, withEpisode } from "./AppScript";
import type { Form } from "./Form";
import type { Instruction } from "./Instruction";
import { withoutScenes } from "./removeParts";
import { sceneAbout } from "./scenesAbout";

const MOVED = "(放|挪|移|搬|调|提前)到";

export const MOVE_FORMS: readonly Form[] = [
  [`把{…}(的?那一?[场段]戏?)${MOVED}{开头|}(结尾|最后|去|里)?`, moveTold, "把求救那场放到第5集"],
  [`把${MOVED}第{数}集的?{开头|}(结尾|最后|去|里)?`, moveScene, "把第2集第1场放到第4集"],
  [`把${MOVED}最?{前面?|开头|}(后面?|结尾)?`, moveWithin, "把第1集第1场放到最后"],
];

/** "把求救那场放到第5集" */
function moveTold(instruction: Instruction, what: string, edge: string): AppScript | undefined {
  // Here the instruction's episode is the target; in the other two functions it is where the scene
  // comes from.
  const { script, place, episodes } = instruction;
  const [target, ...others] = episodes;
  if (!place || !target || others.length > 0) return undefined;
  const meant = sceneAbout(
    what,
    script,
    script.episodes,
    (named = "第1集第1场") => `把${named}放到${place}`,
  );
  return moved(script, meant.episode, meant.scene, target, edge);
}

/** "把第2集第1场放到第4集" */
function moveScene({ script, episodes, scene }: Instruction, number: string, edge: string) {
  const target = script.episodes.find(({ episodeNumber }) => episodeNumber === readNumber(number));
  return scene && target && moved(script, episodes[0]!, scene, target, edge);
}

/** "把第1集第1场放到最后" */
function moveWithin({ script, episodes, scene }: Instruction, edge: string): AppScript | undefined {
  const [episode] = episodes;
  return scene && episode && moved(script, episode, scene, episode, edge);
}

function moved(
  script: AppScript,
  from: AppEpisode,
  scene: AppScene,
  { id }: AppEpisode,
  edge: string,
): AppScript {
  const events = sentencesOf(from.description ?? "").filter((event) => isSceneOf(event, scene));
  const rest = withoutScenes(script, from, [scene]);
  // Looked up again by its id, since a scene may move within one episode: the episode passed in
  // still holds the scene, which would then stand there twice.
  const target = rest.episodes.find((episode) => episode.id === id)!;
  const { scenes, description = "" } = target;
  return withEpisode(
    rest,
    target,
    edge
      ? { scenes: [scene, ...scenes], description: events.join("") + description }
      : { scenes: [...scenes, scene], description: description + events.join("") },
  );
}
