import type { SceneModel } from "../api/scripts/SceneModel";
import type { ScriptModel } from "../api/scripts/ScriptModel";
import { renameCharacter } from "./castNames";
import { changePart } from "./changePart";
import { isSame, NOTES_AND_CHOICES } from "./merge";
import { mergeScripts } from "./mergeScripts";

/** The assistant's newest change of a script, or the undoing of that change. */
export interface LastChange {
  /** The chat message below which undoing or redoing is offered. */
  readonly messageId: string;
  readonly before: ScriptModel;
  readonly after: ScriptModel;
  readonly isTakenBack: boolean;
}

/** Undoes the change in a script, but keeps what was edited since then. */
export function withoutChange({ before, after }: LastChange, script: ScriptModel) {
  const [base, former] = [after, before].map((each) => named(each, after, script)) as [
    ScriptModel,
    ScriptModel,
  ];
  const kept = new Set<string>();
  const keptScenes = new Set<string>();
  const [changed, unchanged] = [scenesIn(base), scenesIn(former)];
  let goal = former;
  for (const scene of scenesIn(script).values()) {
    const [answered, earlier] = [changed.get(scene.id), unchanged.get(scene.id)];
    if (!answered || isLike(answered, earlier) || isLike(answered, scene)) continue;
    keptScenes.add(scene.id);
    goal = changePart(goal, scene.id, answered);
  }

  const result = mergeScripts(base, script, goal, (words) => {
    kept.add(words);
    return words;
  });
  for (const { episodeNumber, scenes } of result.episodes)
    for (const { id, sceneNumber } of scenes)
      if (keptScenes.has(id)) kept.add(`第${episodeNumber}集第${sceneNumber}场`);
  return { result, kept };
}

const named = (script: ScriptModel, after: ScriptModel, now: ScriptModel): ScriptModel =>
  now.characters
    .filter(({ id, name }) => after.characters.some((each) => each.id === id && each.name !== name))
    .reduce((rest, { id, name }) => renameCharacter(rest, id, name), script);

const scenesIn = ({ episodes }: ScriptModel): ReadonlyMap<string, SceneModel> =>
  new Map(episodes.flatMap(({ scenes }) => scenes).map((scene) => [scene.id, scene]));

const isLike = (one: SceneModel, other: SceneModel | undefined): boolean =>
  isSame(one.toMap(), other?.toMap(), NOTES_AND_CHOICES);
