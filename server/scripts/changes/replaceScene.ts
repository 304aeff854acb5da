import { Told } from "../story/Told";
import { ownMoment } from "../story/writeScenes";
import { addMoment } from "./addScenes";
import type { AppScript } from "./AppScript";
import { deedIn, eventIn, isSureDeed } from "./eventIn";
import type { Form } from "./Form";
import type { Instruction } from "./Instruction";
import { removeScene } from "./removeParts";

export const REPLACED_SCENE_FORMS: readonly Form[] = [
  ["把(戏|内容)?改成{…}", replaceScene, "第3集最后一场换成两人在江边散步"],
];

/** "第3集最后一场换成两人在江边散步" */
export function replaceScene(instruction: Instruction, wish: string): AppScript | undefined {
  const { script, episodes, scene } = instruction;
  const [episode] = episodes;
  const deed = deedIn(wish, script);
  const event = deed && isSureDeed(deed) ? eventIn(wish, script) : undefined;
  if (!episode || !scene || !event) return undefined;
  const spot = { episode, index: episode.scenes.indexOf(scene) };
  const grown = addMoment(script, spot, ownMoment(event, new Told([JSON.stringify(script)])));
  const both = grown.episodes.filter(({ id }) => id === episode.id);
  return removeScene({ ...instruction, script: grown, episodes: both });
}
