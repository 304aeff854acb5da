import { CharacterModel } from "../../../api/scripts/CharacterModel";
import { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import type { ImmutableRecord } from "../../../api/scripts/ImmutableRecord";
import { SceneModel } from "../../../api/scripts/SceneModel";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";

/** Anything in a script that has an id and words of its own. */
export type ScriptPart = ImmutableRecord & { readonly id: string };

const BRANCHES = ["characters", "episodes", "scenes", "dialogues"] as const;

type Branches = Partial<Record<(typeof BRANCHES)[number], readonly ScriptPart[]>>;

const partsIn = (part: ScriptPart): readonly ScriptPart[] =>
  BRANCHES.flatMap((branch) => (part as Branches)[branch] ?? []);

export function findPart(whole: ScriptPart, id: string): ScriptPart | undefined {
  if (whole.id === id) return whole;
  for (const part of partsIn(whole)) {
    const found = findPart(part, id);
    if (found) return found;
  }
  return undefined;
}

/** Gives a copy in which only the way to that part is new, so that views redraw no more than that. */
export function changePart<Whole extends ScriptPart>(
  whole: Whole,
  id: string,
  changes: object,
): Whole {
  const now = "updatedAt" in whole ? { updatedAt: new Date() } : {};
  if (whole.id === id) return whole.copyWith({ ...changes, ...now } as Partial<Whole>);

  for (const branch of BRANCHES) {
    const parts = (whole as Branches)[branch] ?? [];
    for (const [index, part] of parts.entries()) {
      const changed = changePart(part, id, changes);
      if (changed !== part)
        return whole.copyWith({ [branch]: parts.with(index, changed), ...now } as Partial<Whole>);
    }
  }
  return whole;
}

export function addEpisode(script: ScriptModel, id: string): ScriptModel {
  const episodeNumber = script.episodes.length + 1;
  const now = new Date();
  const episode = new EpisodeModel({
    id,
    episodeNumber,
    title: `第${episodeNumber}集`,
    createdAt: now,
    updatedAt: now,
  });
  return script.copyWith({ episodes: [...script.episodes, episode], updatedAt: now });
}

export function addScene(script: ScriptModel, episodeId: string, id: string): ScriptModel {
  const scenes = script.episodes.find((episode) => episode.id === episodeId)?.scenes ?? [];
  const scene = new SceneModel({
    id,
    sceneNumber: scenes.length + 1,
    location: "新场景位置",
    timeOfDay: "白天",
  });
  return changePart(script, episodeId, { scenes: [...scenes, scene] });
}

export function addCharacter(script: ScriptModel, id: string): ScriptModel {
  const character = new CharacterModel({ id, name: "新角色", role: "配角" });
  return script.copyWith({ characters: [...script.characters, character], updatedAt: new Date() });
}

/** Gives the script without the parts that have these ids. */
export function removeParts(script: ScriptModel, ids: readonly string[]): ScriptModel {
  const isKept = ({ id }: ScriptPart) => !ids.includes(id);
  return script.copyWith({
    characters: script.characters.filter(isKept),
    episodes: script.episodes
      .filter(isKept)
      .map((episode) =>
        episode.scenes.every(isKept)
          ? episode
          : episode.copyWith({ scenes: episode.scenes.filter(isKept) }),
      ),
  });
}
