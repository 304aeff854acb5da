/*
 * Saves a script by sending what differs from the last known state instead of the whole tree. Both
 * states are flattened into lists of parts, which are compared as JSON text: new or altered parts
 * are sent in full, vanished ones only by id. The revision in the answer belongs to the script
 * just saved, and the two together form the known state for the next save.
 */
import { requestRecord, segment } from "../request";
import { contentOf } from "./projectRecords";
import { type Project, readProject, type SavedScript } from "./projects";
import type { ScriptModel } from "./ScriptModel";

const TIMEOUT_MS = 60_000;

/** Saves changes since `known`. Fails with status 409 if the server has a newer revision. */
export async function saveScript(
  script: ScriptModel,
  known: SavedScript,
  once: string,
): Promise<{ revision: number; listed: Project }> {
  const path = `/api/v1/projects/${segment(script.id)}/script`;
  const body = { revision: known.revision, ...changesBetween(known.script, script) };
  const reply = await requestRecord("PUT", path, { body, once, timeoutMs: TIMEOUT_MS });
  return { revision: reply.integer("revision"), listed: readProject(reply) };
}

/**
 * The project's own fields are sent with each save, changed or not. A scene moved to another
 * episode keeps its id, so it is sent with its new episode_id and not listed as removed. Removing
 * an episode also lists the ids of its scenes, unless they moved elsewhere.
 */
function changesBetween(former: ScriptModel, script: ScriptModel) {
  const [before, after] = [partsOf(former), partsOf(script)];
  const idsLeft = new Set(idsOf(after));
  return {
    project: {
      title: script.title,
      description: script.description,
      genre: script.genre,
      status: script.status,
      cover_image_url: script.coverImageUrl,
      settings: script.settings,
    },
    characters: newIn(after.characters, before.characters),
    episodes: newIn(after.episodes, before.episodes),
    scenes: newIn(after.scenes, before.scenes),
    messages: newIn(after.messages, before.messages),
    removed: idsOf(before).filter((id) => !idsLeft.has(id)),
  };
}

type Parts = ReturnType<typeof partsOf>;

const idsOf = ({ characters, episodes, scenes }: Parts) =>
  [...characters, ...episodes, ...scenes].map(({ id }) => id);

/**
 * Comparing texts works because partsOf builds both sides with their fields in the same order.
 */
function newIn<Part>(after: readonly Part[], before: readonly Part[]): Part[] {
  const known = new Set(before.map((part) => JSON.stringify(part)));
  return after.filter((part) => !known.has(JSON.stringify(part)));
}

/**
 * The position is part of a character, so a shift counts as a change: when the first of three
 * goes, the other two are sent with positions 0 and 1. Episodes leave out their scenes, so editing
 * a scene doesn't send its episode. Empty texts stand in for missing values, since JSON would drop
 * an undefined field and a cleared picture would go unmentioned.
 */
function partsOf({ characters, episodes, dialogHistory }: ScriptModel) {
  return {
    characters: characters.map((character, position) => ({
      id: character.id,
      position,
      name: character.name,
      role: character.role,
      description: character.description,
      tags: character.tags,
      personality: character.personality,
      background: character.background,
      appearance: character.appearance,
      face_id: character.faceId ?? "",
      avatar_url: character.avatarUrl ?? "",
    })),
    episodes: episodes.map((episode) => ({
      id: episode.id,
      episode_number: episode.episodeNumber,
      title: episode.title,
      description: episode.description,
      status: episode.status,
      duration_minutes: episode.durationMinutes ?? 0,
      final_video_url: episode.finalVideoUrl ?? "",
      final_video_clips: episode.finalVideoClips,
      thumbnail_url: episode.thumbnailUrl ?? "",
    })),
    scenes: episodes.flatMap((episode) =>
      episode.scenes.map((scene) => ({
        id: scene.id,
        episode_id: episode.id,
        scene_number: scene.sceneNumber,
        ...contentOf(scene),
      })),
    ),
    messages: dialogHistory.map((message) => message.toMap()),
  };
}
