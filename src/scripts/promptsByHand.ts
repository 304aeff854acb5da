import type { SceneModel } from "../api/scripts/SceneModel";
import type { ScriptModel } from "../api/scripts/ScriptModel";
import type { ShotModel } from "../api/scripts/ShotModel";

const SETTING = "byHand";

/** The most characters that a mark has before its final "p". Marks are short, since a script may have many. */
const MARK_LENGTH = 10;
const MOST_MARKS = 2000;

function marksOf({ settings }: ScriptModel): readonly string[] {
  const marks = settings?.[SETTING];
  return Array.isArray(marks) ? marks : [];
}

/** Includes the beginning of the description, since another shot may have the same number after a new plan. */
const markOf = ({ id }: SceneModel, { description, shotNumber }: ShotModel): string =>
  `${`${description.slice(0, 4)} ${id.slice(-3)}${shotNumber}`.slice(-MARK_LENGTH)}p`;

/** Notes that the person has written the prompt for this shot's picture. */
export function markPrompt(script: ScriptModel, scene: SceneModel, shot: ShotModel): ScriptModel {
  const mark = markOf(scene, shot);
  const marks = marksOf(script).filter((each) => each !== mark);
  const changed = [...marks, mark].slice(-MOST_MARKS);
  return script.copyWith({ settings: { ...script.settings, [SETTING]: changed } });
}

export function promptsByHand(script: ScriptModel): (readonly [mark: string, text: string])[] {
  const marks = new Set(marksOf(script));
  if (marks.size === 0) return [];
  return script.episodes
    .flatMap(({ scenes }) => scenes)
    .flatMap((scene) => scene.shots.map((shot) => [markOf(scene, shot), shot.imagePrompt] as const))
    .filter(([mark]) => marks.has(mark));
}
