/** Calls to save a script one record at a time. Pass them the server's ids. */

import { RecordReader } from "../../kernel/RecordReader";
import { perform, request, segment } from "../request";
import type { CharacterModel } from "./CharacterModel";
import type { ChatMessageModel } from "./ChatMessageModel";
import type { EpisodeModel } from "./EpisodeModel";
import { type Project, projectPath, PROJECTS } from "./projects";
import type { SceneModel } from "./SceneModel";

export type ProjectWords = Pick<Project, "title" | "description" | "genre">;

const EPISODES = "/api/v1/episodes/";
const SCENES = "/api/v1/scenes/";
const CHARACTERS = "/api/v1/characters/";

/** The server's id of a new record, unless the answer leaves it out. */
type NewId = Promise<string | undefined>;

export const createProject = (words: ProjectWords, once: string): NewId =>
  create(PROJECTS, once, words);

/** Fails if the server lacks the project. */
export async function findProject(id: string): Promise<void> {
  await request("GET", projectPath(id));
}

export async function updateProject(id: string, words: ProjectWords): Promise<void> {
  await request("PUT", projectPath(id), { body: words });
}

/** Replaces the whole history. */
export async function saveDialogHistory(
  id: string,
  messages: readonly ChatMessageModel[],
): Promise<void> {
  const body = messages.map((message) => message.toMap());
  await perform("POST", projectPath(id, "/dialog-history"), { body });
}

export function createCharacter(projectId: string, character: CharacterModel, once: string): NewId {
  const face_id = character.faceId || undefined;
  return create(CHARACTERS, once, { project_id: projectId, ...profileOf(character), face_id });
}

/** Leaves out the face, which stays on the phone once the server has the character. */
export const profileOf = (character: CharacterModel) => ({
  name: character.name,
  role: character.role || undefined,
  description: character.description || undefined,
  tags: character.tags.length > 0 ? character.tags : undefined,
});

export function createEpisode(projectId: string, episode: EpisodeModel, once: string): NewId {
  return create(EPISODES, once, {
    title: episode.title,
    episode_number: episode.episodeNumber,
    description: episode.description,
    status: "draft",
    project_id: projectId,
    duration_minutes: episode.durationMinutes ?? 0,
    final_video_url: "",
    thumbnail_url: "",
  });
}

/** `isDraft` is what the server says of the episode: a finished one must not become a draft again. */
export async function updateEpisode(
  id: string,
  { title, description }: EpisodeModel,
  { isDraft }: { isDraft: boolean },
): Promise<void> {
  const body = { title, description, status: isDraft ? "DRAFT" : undefined };
  await request("PUT", EPISODES + segment(id), { body });
}

export function createScene(episodeId: string, scene: SceneModel, once: string): NewId {
  return create(SCENES, once, {
    episode_id: episodeId,
    scene_number: scene.sceneNumber,
    ...contentOf(scene),
  });
}

/** Without `withShots`, the server keeps the shots that it has, with their pictures. */
export async function updateScene(
  id: string,
  scene: SceneModel,
  { withShots }: { withShots: boolean },
): Promise<void> {
  const { shots, ...words } = contentOf(scene);
  await request("PUT", SCENES + segment(id), { body: withShots ? { ...words, shots } : words });
}

export const contentOf = (scene: SceneModel) => ({
  location: scene.location,
  time_of_day: scene.timeOfDay,
  description: scene.description,
  stage_direction: scene.stageDirection,
  dialogues: scene.dialogues.map((dialogue) => dialogue.toMap()),
  shots: scene.shots.map((shot) => shot.toMap()),
});

async function create(path: string, once: string, body: object): NewId {
  return new RecordReader(await request("POST", path, { body, once })).filledText("id");
}
