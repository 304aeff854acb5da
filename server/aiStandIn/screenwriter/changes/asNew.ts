/*
 * Converts a drafted scene to the app's field names under a temporary id, whose prefix lets isNew
 * recognize it later; a scene without an id doesn't count as new.
 */
import { randomUUID } from "node:crypto";
import type { Draft, Scene } from "../../../scripts/Project";
import type { AppScene } from "./AppScript";

const NEW = "new_";

export const isNew = ({ id }: AppScene): boolean => id?.startsWith(NEW) ?? false;

/** The app will replace the scene's id. */
export const asNew = (scene: Draft<Scene>): AppScene => ({
  id: `${NEW}${randomUUID().slice(0, 8)}`,
  sceneNumber: scene.scene_number,
  location: scene.location,
  timeOfDay: scene.time_of_day,
  description: scene.description,
  stageDirection: scene.stage_direction,
  dialogues: scene.dialogues ?? [],
});
