import { pageOfTotal, type Page } from "../../kernel/PagedList";
import { RecordReader } from "../../kernel/RecordReader";
import { ApiError } from "../ApiError";
import { request, segment } from "../request";
import type { CharacterModel } from "./CharacterModel";
import type { ChatMessageModel } from "./ChatMessageModel";
import type { EpisodeModel } from "./EpisodeModel";
import type { SceneModel } from "./SceneModel";
import { ScriptModel } from "./ScriptModel";

/** A script without its tree, as lists show it. */
export interface Project {
  readonly id: string;
  readonly title: string;
  readonly description: string;
  readonly genre: string;
  readonly coverImageUrl?: string;
  readonly status: string;
  readonly createdAt: Date;
  readonly updatedAt: Date;
  readonly characterCount: number;
  readonly episodeCount: number;
  readonly sceneCount: number;
  /** Episodes still without a scene: until there are none, the script isn't fully written. */
  readonly emptyEpisodeCount: number;
}

type ProjectTexts = Partial<Pick<Project, "title" | "description" | "genre">>;

const PROJECTS = "/api/v1/projects/";
const PAGE_SIZE = 100;
const COVER_TIMEOUT_MS = 180_000;

const projectPath = (id: string, call = "") => PROJECTS + segment(id) + call;

export async function getProjects(page = 1): Promise<Page<Project>> {
  const reply = await request("GET", PROJECTS, { query: { page, size: PAGE_SIZE } });
  const record = new RecordReader(reply);
  return pageOfTotal(record.list("items", readProject), {
    page,
    size: PAGE_SIZE,
    total: record.integer("total"),
  });
}

/** All pages of them, the last changed first. */
export async function getAllProjects(): Promise<Project[]> {
  const projects = new Map<string, Project>();
  for (let page = 1, hasMore = true; hasMore; page++) {
    const answer = await getProjects(page);
    // A change on another device meanwhile moves projects on to the next page.
    for (const project of answer.items) projects.set(project.id, project);
    hasMore = answer.hasMore;
  }
  return [...projects.values()];
}

export async function getProject(id: string): Promise<Project> {
  return readProject(new RecordReader(await request("GET", projectPath(id))));
}

/** A script as the server has it. The revision is 0 until it has it. */
export interface SavedScript {
  readonly script: ScriptModel;
  readonly revision: number;
}

/** The project with its whole tree. */
export async function getFullProject(id: string): Promise<SavedScript> {
  const { project, ...tree } = await request<Record<string, unknown>>(
    "GET",
    projectPath(id, "/full"),
  );
  const record = new RecordReader(project);
  return {
    script: ScriptModel.fromMap(new RecordReader({ ...record.source, ...tree })),
    revision: record.integer("revision"),
  };
}

/** Creates and gives the id, as the other creations here do. `once` is the request's own key. */
export function createProject(
  texts: ProjectTexts & { title: string },
  once?: string,
): Promise<string> {
  return create(PROJECTS, texts, once);
}

export async function updateProject(id: string, texts: ProjectTexts): Promise<void> {
  await request("PUT", projectPath(id), { body: texts });
}

export async function deleteProject(id: string): Promise<void> {
  await request("DELETE", projectPath(id));
}

export async function saveDialogHistory(
  id: string,
  messages: readonly ChatMessageModel[],
): Promise<void> {
  const body = messages.map((message) => message.toMap());
  await request("POST", projectPath(id, "/dialog-history"), { body });
}

/** Has a cover drawn, keeps it with the project and gives its address. */
export async function generateProjectCover(id: string, prompt: string): Promise<string> {
  const reply = await request("POST", projectPath(id, "/generate-cover"), {
    body: { prompt, width: 1440, height: 2560, seed: 123 },
    timeoutMs: COVER_TIMEOUT_MS,
  });
  return required(reply, "cover_image_url");
}

export function createCharacter(
  projectId: string,
  { name, role, description, tags, faceId }: CharacterModel,
  once?: string,
): Promise<string> {
  const body = { name, project_id: projectId, role, description, tags, face_id: faceId };
  return create("/api/v1/characters/", body, once);
}

export function createEpisode(
  projectId: string,
  episode: EpisodeModel,
  once?: string,
): Promise<string> {
  const body = {
    title: episode.title,
    episode_number: episode.episodeNumber,
    description: episode.description,
    status: "draft",
    project_id: projectId,
    duration_minutes: episode.durationMinutes ?? 0,
    final_video_url: episode.finalVideoUrl ?? "",
    thumbnail_url: episode.thumbnailUrl ?? "",
  };
  return create("/api/v1/episodes/", body, once);
}

export async function updateEpisode({ id, title, description }: EpisodeModel): Promise<void> {
  const body = { title, description, status: "DRAFT" };
  await request("PUT", `/api/v1/episodes/${segment(id)}`, { body });
}

export function createScene(episodeId: string, scene: SceneModel, once?: string): Promise<string> {
  const body = { episode_id: episodeId, scene_number: scene.sceneNumber, ...contentOf(scene) };
  return create("/api/v1/scenes/", body, once);
}

export async function updateScene(scene: SceneModel): Promise<void> {
  await request("PUT", `/api/v1/scenes/${segment(scene.id)}`, { body: contentOf(scene) });
}

function contentOf(scene: SceneModel) {
  return {
    location: scene.location,
    time_of_day: scene.timeOfDay,
    description: scene.description,
    stage_direction: scene.stageDirection,
    dialogues: scene.dialogues.map((dialogue) => dialogue.toMap()),
    shots: scene.shots.map((shot) => shot.toMap()),
  };
}

async function create(path: string, body: object, once: string | undefined): Promise<string> {
  return required(await request("POST", path, { body, once }), "id");
}

function required(reply: unknown, name: string): string {
  const value = new RecordReader(reply).filledText(name);
  if (!value) throw new ApiError("响应格式错误");
  return value;
}

/** Reads what the server gives and what the phone has kept. Throws on a record without an id. */
export function readProject(record: RecordReader): Project {
  const id = record.filledText("id");
  if (!id) throw new TypeError("A project without an id");
  return {
    id,
    title: record.text("title"),
    description: record.text("description"),
    genre: record.text("genre"),
    coverImageUrl: record.filledText("cover_image_url", "coverImageUrl"),
    status: record.text("status") || "draft",
    createdAt: record.date("created_at", "createdAt") ?? new Date(0),
    updatedAt: record.date("updated_at", "updatedAt") ?? new Date(0),
    characterCount: record.integer("character_count", "characterCount"),
    episodeCount: record.integer("episode_count", "episodeCount"),
    sceneCount: record.integer("scene_count", "sceneCount"),
    emptyEpisodeCount: record.integer("empty_episode_count", "emptyEpisodeCount"),
  };
}
