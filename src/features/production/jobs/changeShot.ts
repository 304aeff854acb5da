import type { SceneModel } from "../../../api/scripts/SceneModel";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import type { ShotModel } from "../../../api/scripts/ShotModel";
import { changePart, findPart } from "../../../scripts/changePart";
import { withoutNames } from "../../../scripts/castNames";

/** Shots have no ids, only a number within their scene. */
export interface ShotPlace {
  readonly sceneId: string;
  readonly shotNumber: number;
  /** The text of the shot, from `storyOf`. Needed if a new plan may have given the number to another shot. */
  readonly about?: string | undefined;
}

/** The shot's description without the characters' names, so that a renaming usually leaves it as it is. */
export const storyOf = (script: ScriptModel, { description }: ShotModel): string =>
  withoutNames(description, script);

export function findShot(
  script: ScriptModel,
  { sceneId, shotNumber, about }: ShotPlace,
): ShotModel | undefined {
  const scene = findPart(script, sceneId) as SceneModel | undefined;
  return scene?.shots.find(
    (shot) =>
      shot.shotNumber === shotNumber && (about === undefined || storyOf(script, shot) === about),
  );
}

export function changeShot(
  script: ScriptModel,
  place: ShotPlace,
  changes: Partial<ShotModel>,
): ScriptModel {
  const found = findShot(script, place);
  if (!found) return script;
  const { shots } = findPart(script, place.sceneId) as SceneModel;
  return changePart(script, place.sceneId, {
    shots: shots.map((shot) => (shot === found ? shot.copyWith(changes) : shot)),
  });
}
