import type { SceneModel } from "../../../api/scripts/SceneModel";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import type { ShotModel } from "../../../api/scripts/ShotModel";
import { changePart, findPart } from "../../../scripts/changePart";
import { withoutNames } from "../../../scripts/castNames";

/** A shot has no id: it is the one with its number in its scene. */
export interface ShotPlace {
  readonly sceneId: string;
  readonly shotNumber: number;
  /** What it tells, by `storyOf`, where a new plan may have come since: another shot has the number then. */
  readonly about?: string | undefined;
}

/** The same for a shot whose people have got other names since. */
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

/** Gives the script itself when the shot is no longer there. */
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
