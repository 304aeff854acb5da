import type { SceneModel } from "../../../api/scripts/SceneModel";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import type { ShotModel } from "../../../api/scripts/ShotModel";
import { changePart, findPart } from "../../../scripts/changePart";

interface ShotPlace {
  readonly sceneId: string;
  readonly shotNumber: number;
}

/** A shot has no id: it is the one with its number in its scene. */
export function changeShot(
  script: ScriptModel,
  { sceneId, shotNumber }: ShotPlace,
  changes: Partial<ShotModel>,
): ScriptModel {
  const scene = findPart(script, sceneId) as SceneModel | undefined;
  if (!scene) return script;
  const shots = scene.shots.map((shot) =>
    shot.shotNumber === shotNumber ? shot.copyWith(changes) : shot,
  );
  return changePart(script, sceneId, { shots });
}
