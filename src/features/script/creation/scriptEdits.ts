import { CharacterModel, NEW_CHARACTER } from "../../../api/scripts/CharacterModel";
import { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import { SceneModel } from "../../../api/scripts/SceneModel";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import { now } from "../../../kernel/clock";
import { changePart } from "../../../scripts/changePart";

export function addEpisode(script: ScriptModel, id: string): ScriptModel {
  const episodeNumber = script.episodes.length + 1;
  const today = new Date(now());
  const episode = new EpisodeModel({
    id,
    episodeNumber,
    title: `第${episodeNumber}集`,
    createdAt: today,
    updatedAt: today,
  });
  return script.copyWith({ episodes: [...script.episodes, episode], updatedAt: today });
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
  const character = new CharacterModel({ id, name: NEW_CHARACTER, role: "配角" });
  return script.copyWith({
    characters: [...script.characters, character],
    updatedAt: new Date(now()),
  });
}
