/*
 * Reads a person's scripts from the server, as lists or in full, deletes them and has covers made.
 * getAllProjects collects the pages through getEveryProject, then loads a project in full where
 * its numbers are unknown or ScriptLinks has an entry for it, so that the summary carries the
 * linked script's id and leaves out hidden parts. A SavedScript ties a script to the revision it
 * was loaded at, which saveScript needs as its base. An answer without a usable list, script or
 * cover address becomes an error, not an empty result.
 */
import type { Decision } from "../../kernel/Decision";
import { pageOfTotal, type Page } from "../../kernel/PagedList";
import { readList, RecordReader } from "../../kernel/RecordReader";
import { ApiError } from "../ApiError";
import { deleteSurely } from "../deleteSurely";
import { perform, request, requestList, requestRecord, segment } from "../request";
import { ScriptLinks, serverIdOf } from "./ScriptLinks";
import { ScriptModel } from "./ScriptModel";

/** A script as lists show it. */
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
  readonly marketScriptId?: string;
  /** Whether the numbers are unknown. */
  readonly isUncounted?: boolean;
}

export const PROJECTS = "/api/v1/projects/";
const PAGE_SIZE = 100;
const COVER_TIMEOUT_MS = 180_000;

/**
 * PROJECTS ends with a slash, so call has to bring its own leading one: the id "a" with "/full"
 * gives "/api/v1/projects/a/full".
 */
export const projectPath = (id: string, call = "") => PROJECTS + segment(id) + call;

export async function getProjects(page = 1): Promise<Page<Project>> {
  const record = await requestList("GET", PROJECTS, { query: { page, size: PAGE_SIZE } });
  const total = record.optionalInteger("total");
  // Some servers send `null` for an empty list. Anything else could hide scripts, which would then begin twice.
  const isEmpty = record.source.items === null && total === 0;
  if (!isEmpty && !Array.isArray(record.value("items"))) throw new ApiError("响应格式错误");
  return pageOfTotal(record.list("items", readProject), { page, size: PAGE_SIZE, total });
}

/**
 * All of the person's scripts on the server, with the numbers of their characters, episodes and scenes. Some
 * servers tell these only for single scripts. One that can't be loaded stays as it `was`.
 */
export async function getAllProjects(was: readonly Project[] = []): Promise<Project[]> {
  // Keyed by the server's project id, because that is the id which listed projects carry at this
  // point.
  const linked = new Map(ScriptLinks.all().map((links) => [links.projectId, links]));
  const listed: Project[] = [];
  // Loads one project after another, so the result keeps the server's order and at most one full
  // script is being fetched at a time.
  for (const project of await getEveryProject())
    listed.push(await completed(project, linked.get(project.id), was));
  return listed;
}

/**
 * Replaces a listed project by a summary counted from its full script. A linked project leaves
 * here with the linked script's id, whether loading succeeds or not, so callers can match it with
 * their own scripts.
 */
async function completed(
  project: Project,
  links: ScriptLinks | undefined,
  was: readonly Project[],
): Promise<Project> {
  if (!project.isUncounted && !links) return project;
  const id = links?.scriptId ?? project.id;
  try {
    const { script } = await getFullProject(project.id);
    // The list's cover goes before the linked one, and the market id is taken from the list
    // because summaryOf doesn't give one. The summary also lacks isUncounted, which marks its
    // numbers as known.
    return {
      ...summaryOf(links ? withoutHidden(script, links) : script),
      id,
      coverImageUrl: project.coverImageUrl ?? links?.coverImageUrl,
      marketScriptId: project.marketScriptId,
    };
  } catch {
    // One failed load must not lose the whole list. Without a former entry the project is shown as
    // listed, still marked as uncounted if it was.
    return was.find((each) => each.id === id) ?? { ...project, id };
  }
}

/** All pages of the person's projects, as the server lists them. */
export async function getEveryProject(): Promise<Project[]> {
  // Setting a known id again keeps its first place in the map but takes the newer data.
  const projects = new Map<string, Project>();
  for (let page = 1, hasMore = true; hasMore; page++) {
    const answer = await getProjects(page);
    // Keeps each project only once, since it can move to the next page while the pages are being fetched.
    for (const project of answer.items) projects.set(project.id, project);
    hasMore = answer.hasMore;
  }
  return [...projects.values()];
}

/**
 * Both fields must come from the same state of the server: saveScript works out the changes from
 * the script and sends the revision they are based on.
 */
export interface SavedScript {
  readonly script: ScriptModel;
  readonly revision: number;
}

/**
 * Serves as the known state for a first save. Nothing in it matches, so saveScript sends each part
 * of the new script and removes none.
 */
export const unsavedScript = (id: string): SavedScript => ({
  script: new ScriptModel({ id }),
  revision: 0,
});

/** The script has the server's ids. The revision is 0 if the server doesn't count revisions. */
export async function getFullProject(id: string): Promise<SavedScript> {
  const { source } = await requestRecord("GET", projectPath(id, "/full"));
  const project = new RecordReader(source.project);
  // A character without an id goes by its name, so that it can still be told apart from others.
  const characters = readList(source.characters, (character) => ({
    ...character.source,
    id: character.filledText("id", "name"),
  }));
  // Later fields win: those beside the project in the answer override those inside it, and the
  // prepared characters override both. The revision below is read from the inner project alone.
  const script = ScriptModel.fromMap(
    new RecordReader({ ...project.source, ...source, characters }),
  );
  // A script may lack an id, a title or episodes. Only when all three are missing is the answer
  // taken for something else.
  if (!script.id && !script.title && script.episodes.length === 0)
    throw new ApiError("响应格式错误");
  return { script, revision: project.integer("revision") };
}

/**
 * The second function tells whether the project is still there. It has to compare the server's id,
 * since that is what the list holds.
 */
export function deleteProject(id: string, once: Decision): Promise<boolean> {
  const projectId = serverIdOf(id);
  return deleteSurely(
    () => perform("DELETE", projectPath(projectId), { once }),
    async () => (await getEveryProject()).some((project) => project.id === projectId),
  );
}

/** The new cover replaces the project's former one. */
export async function generateProjectCover(
  id: string,
  prompt: string,
  once: Decision,
): Promise<string> {
  const reply = await request("POST", projectPath(serverIdOf(id), "/generate-cover"), {
    body: { prompt, width: 1440, height: 2560, seed: 123 },
    timeoutMs: COVER_TIMEOUT_MS,
    once,
  });
  const address = new RecordReader(reply).filledText("cover_image_url");
  if (!address) throw new ApiError("响应格式错误");
  return address;
}

/**
 * An id is required, as nothing could be loaded or deleted without it. Missing dates become the
 * start of 1970, and a missing status becomes "draft". An episode count of 0 is a known number,
 * while a missing one marks the project as uncounted.
 */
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
    marketScriptId: record.filledText("market_script_id", "marketScriptId"),
    isUncounted:
      record.flag("isUncounted") ||
      record.optionalInteger("episode_count", "episodeCount") === undefined,
  };
}

export function summaryOf(script: ScriptModel): Project {
  const { id, title, description, genre, coverImageUrl, status, createdAt, updatedAt } = script;
  // One entry for each episode, even an empty one: episodes with 2, 0 and 3 scenes give [2, 0, 3],
  // hence 3 episodes and 5 scenes.
  const sceneCounts = script.episodes.map(({ scenes }) => scenes.length);
  return {
    id,
    title,
    description,
    genre,
    coverImageUrl,
    status,
    createdAt,
    updatedAt,
    characterCount: script.characters.length,
    episodeCount: sceneCounts.length,
    sceneCount: sceneCounts.reduce((total, count) => total + count, 0),
  };
}

/**
 * A hidden episode takes its scenes with it, and hidden scenes also go from the episodes that
 * stay. The links are asked by the ids in the script, so completed passes the script just as the
 * server gave it.
 */
export function withoutHidden(script: ScriptModel, links: ScriptLinks): ScriptModel {
  const isShown = ({ id }: { id: string }) => !links.isHidden(id);
  return script.copyWith({
    characters: script.characters.filter(isShown),
    episodes: script.episodes
      .filter(isShown)
      .map((episode) => episode.copyWith({ scenes: episode.scenes.filter(isShown) })),
  });
}
