import type { SceneModel } from "../api/scripts/SceneModel";
import type { ScriptModel } from "../api/scripts/ScriptModel";
import type { ShotModel } from "../api/scripts/ShotModel";

/** Among the settings, so that the person's other devices know it too. */
const SETTING = "byHand";

/** The end of an id tells shots apart, and there may be thousands. */
const MARK_LENGTH = 10;
const MOST_MARKS = 2000;

function marksOf({ settings }: ScriptModel): readonly string[] {
  const marks = settings?.[SETTING];
  return Array.isArray(marks) ? marks : [];
}

/** Holds the shot's description: after a new plan, another shot has the same number. */
const markOf = ({ id }: SceneModel, { description, shotNumber }: ShotModel): string =>
  `${`${description.slice(0, 4)} ${id.slice(-3)}${shotNumber}`.slice(-MARK_LENGTH)}p`;

/** Remembers that the person has written the prompt of this shot: a new plan asks them before it goes. */
export function markPrompt(script: ScriptModel, scene: SceneModel, shot: ShotModel): ScriptModel {
  const mark = markOf(scene, shot);
  const marks = marksOf(script).filter((each) => each !== mark);
  const changed = [...marks, mark].slice(-MOST_MARKS);
  return script.copyWith({ settings: { ...script.settings, [SETTING]: changed } });
}

/** The prompts that somebody has written, each with its mark. */
export function promptsByHand(script: ScriptModel): (readonly [mark: string, text: string])[] {
  const marks = new Set(marksOf(script));
  if (marks.size === 0) return [];
  return script.episodes
    .flatMap(({ scenes }) => scenes)
    .flatMap((scene) => scene.shots.map((shot) => [markOf(scene, shot), shot.imagePrompt] as const))
    .filter(([mark]) => marks.has(mark));
}
