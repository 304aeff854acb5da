/*
 * Adds and removes parts of a script, giving back a new script each time and leaving the old one
 * as it was. Episodes and scenes are put in order and counted again with every addition or
 * removal, so their numbers follow their places. Callers supply the ids of new parts.
 */
import { CharacterModel, NEW_CHARACTER } from "../../../api/scripts/CharacterModel";
import { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import { SceneModel } from "../../../api/scripts/SceneModel";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import { now } from "../../../kernel/clock";
import { changePart, removeParts } from "../../../scripts/changePart";
import { isNumberedTitle, numberedTitle } from "../../../scripts/episodeTitle";
import { inOrder } from "../../../scripts/mergeScripts";

export function addEpisode(script: ScriptModel, id: string): ScriptModel {
  // Counted first, so that the length plus one is the next free number even if the old numbers had
  // gaps.
  const episodes = countEpisodes(script.episodes);
  const episodeNumber = episodes.length + 1;
  const today = new Date(now());
  const episode = new EpisodeModel({
    id,
    episodeNumber,
    title: numberedTitle(episodeNumber),
    createdAt: today,
    updatedAt: today,
  });
  return script.copyWith({ episodes: [...episodes, episode], updatedAt: today });
}

export function addScene(script: ScriptModel, episodeId: string, id: string): ScriptModel {
  const episode = script.episodes.find((each) => each.id === episodeId);
  // An episode that isn't found counts as having no scenes, so the new one gets number 1.
  const scenes = countScenes(episode?.scenes ?? []);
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

/**
 * Scenes are counted within their own episode and the episodes across the script, both after the
 * removal, so that the gaps it leaves are closed.
 */
export function removeAndRenumber(script: ScriptModel, ids: readonly string[]): ScriptModel {
  const left = removeParts(script, new Set(ids));
  const episodes = left.episodes.map((episode) =>
    episode.copyWith({ scenes: countScenes(episode.scenes) }),
  );
  return left.copyWith({ episodes: countEpisodes(episodes) });
}

const countScenes = (scenes: readonly SceneModel[]) => inOrder(scenes, "sceneNumber");

/** Renumbers the episodes, and also titles that are only a number, such as "第2集". */
const countEpisodes = (episodes: readonly EpisodeModel[]): EpisodeModel[] =>
  inOrder(episodes, "episodeNumber").map((episode) => {
    const title = numberedTitle(episode.episodeNumber);
    // If the second of three episodes goes, "第3集" becomes "第2集", but a title in words stays even
    // when its number changes.
    return isNumberedTitle(episode.title) && episode.title !== title
      ? episode.copyWith({ title })
      : episode;
  });
