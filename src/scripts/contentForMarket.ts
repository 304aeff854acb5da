/*
 * Builds the content of a market offer from a script, going down from episodes to scenes to lines
 * and shots. Each step names the fields it passes on, so a field added to a model stays out of
 * offers until it is listed here too.
 */
import type { CharacterModel } from "../api/scripts/CharacterModel";
import type { DialogueModel } from "../api/scripts/DialogueModel";
import type { EpisodeModel } from "../api/scripts/EpisodeModel";
import type { SceneModel } from "../api/scripts/SceneModel";
import type { ScriptModel } from "../api/scripts/ScriptModel";
import type { ShotModel } from "../api/scripts/ShotModel";

/** Leaves out faces, pictures and videos. */
export const contentForMarket = ({ characters, episodes }: ScriptModel) => ({
  characters: characters.map(characterOf),
  episodes: episodes.map(episodeOf),
});

/** Includes the id, by which lines name their speaker. */
function characterOf(character: CharacterModel) {
  // Copied field by field, since passing on the model would take its faceId and avatarUrl along.
  const { id, name, role, description, tags, personality, background, appearance } = character;
  return { id, name, role, description, tags, personality, background, appearance };
}

/**
 * Episodes and scenes go without their ids, as nothing in the content refers to them.
 */
function episodeOf({ episodeNumber, title, description, durationMinutes, scenes }: EpisodeModel) {
  return { episodeNumber, title, description, durationMinutes, scenes: scenes.map(sceneOf) };
}

function sceneOf(scene: SceneModel) {
  const { sceneNumber, location, timeOfDay, description, stageDirection } = scene;
  const dialogues = scene.dialogues.map(lineOf);
  const shots = scene.shots.map(shotOf);
  return { sceneNumber, location, timeOfDay, description, stageDirection, dialogues, shots };
}

/**
 * The characterId matches an id that characterOf keeps; without either of them a line would lose
 * its speaker.
 */
function lineOf({ characterId, characterName, content, emotion, action }: DialogueModel) {
  return { characterId, characterName, content, emotion, action };
}

/**
 * Read from the map form, whose keys the import reads back. The generated_images stay behind.
 */
function shotOf(shot: ShotModel) {
  const { shot_number, shot_type, duration, description, image_prompt, video_prompt } =
    shot.toMap();
  return { shot_number, shot_type, duration, description, image_prompt, video_prompt };
}
