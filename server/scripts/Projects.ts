import { randomUUID } from "node:crypto";
import type { AskedPage } from "../pageOf";
import { flawed, Refusal } from "../Refusal";
import type { Collection, Store } from "../store";
import type { Character, Draft, Edition, Episode, Part, Project, Scene } from "./Project";
import { LONGEST_SCRIPT } from "./scriptFields";

const BLANK_PROJECT: Omit<Project, "id" | "created_at" | "updated_at" | "user_id"> = {
  title: "未命名剧本",
  description: "",
  genre: "剧情",
  status: "draft",
  cover_image_url: "",
  dialog_history: [],
  revision: 0,
};

const BLANK_CHARACTER = { position: 0, name: "", role: "", description: "", tags: [] };

const BLANK_EPISODE = {
  episode_number: 1,
  title: "",
  description: "",
  status: "draft",
  duration_minutes: 0,
  final_video_url: "",
  final_video_clips: [],
  thumbnail_url: "",
};

const BLANK_SCENE = {
  episode_id: "",
  scene_number: 1,
  location: "",
  time_of_day: "",
  description: "",
  stage_direction: "",
  dialogues: [],
  shots: [],
};

interface Counts {
  readonly progress: string;
  readonly character_count: number;
  readonly episode_count: number;
  readonly scene_count: number;
}

type ListedProject = Omit<Project, "dialog_history"> & Partial<Project>;

export class Projects {
  private readonly projects: Collection<Project>;
  private readonly characters: Collection<Character>;
  private readonly episodes: Collection<Episode>;
  private readonly scenes: Collection<Scene>;
  private readonly counted = new Map<string, { edition: string; counts: Counts }>();

  constructor(
    private readonly store: Store,
    private readonly clock: () => number,
    /** The size limit of a script, in bytes. */
    private readonly longest = LONGEST_SCRIPT,
  ) {
    this.projects = store.collection("projects");
    this.characters = store.collection("characters");
    this.episodes = store.collection("episodes");
    this.scenes = store.collection("scenes");
  }

  of(accountId: string, asked: AskedPage) {
    const sorting = { by: "updated_at", without: "dialog_history" } as const;
    return this.projects.page({ user_id: accountId }, asked, sorting);
  }

  find(accountId: string, id: string): Project {
    const project = this.projects.get(id);
    if (project?.user_id !== accountId) throw new Refusal(404, "剧本不存在");
    return project;
  }

  findEpisode(accountId: string, id: string): Episode {
    const episode = this.episodes.get(id);
    if (!episode || !this.owns(accountId, episode)) throw new Refusal(404, "分集不存在");
    return episode;
  }

  findScene(accountId: string, id: string): Scene {
    const scene = this.scenes.get(id);
    if (!scene || !this.owns(accountId, scene)) throw new Refusal(404, "场景不存在");
    return scene;
  }

  summaryOf(project: ListedProject) {
    const { dialog_history: _, ...rest } = project;
    const { progress, ...counts } = this.countsOf(project);
    return {
      ...rest,
      status: project.status === BLANK_PROJECT.status ? progress : project.status,
      ...counts,
    };
  }

  charactersOf(project: Project): Character[] {
    return this.characters
      .where("project_id", project.id)
      .toSorted((one, other) => one.position - other.position);
  }

  episodesOf(project: Project): Episode[] {
    return this.episodes
      .where("project_id", project.id)
      .toSorted((one, other) => one.episode_number - other.episode_number);
  }

  scenesOf(episode: Episode): Scene[] {
    return this.scenes
      .where("episode_id", episode.id)
      .toSorted((one, other) => one.scene_number - other.scene_number);
  }

  add(accountId: string, draft: Draft<Project>, id: string = randomUUID()): Project {
    const project: Project = { ...BLANK_PROJECT, ...draft, ...this.born(id), user_id: accountId };
    this.projects.put(project);
    return project;
  }

  addCharacter({ id }: Project, draft: Draft<Character>): Character {
    const position = this.characters.count("project_id", id);
    return this.inProject(id, () =>
      this.write(this.characters, BLANK_CHARACTER, id, { position, ...draft }),
    );
  }

  addEpisode({ id }: Project, draft: Draft<Episode>): Episode {
    return this.inProject(id, () => this.write(this.episodes, BLANK_EPISODE, id, draft));
  }

  addScene({ id, project_id }: Episode, draft: Draft<Scene>): Scene {
    return this.inProject(project_id, () =>
      this.write(this.scenes, BLANK_SCENE, project_id, { ...draft, episode_id: id }),
    );
  }

  replaceScenes(episode: Episode, drafts: readonly Draft<Scene>[]): void {
    this.store.transaction(() => {
      for (const { id } of this.scenesOf(episode)) this.scenes.delete(id);
      for (const draft of drafts) this.addScene(episode, draft);
    });
  }

  save(accountId: string, id: string, edition: Edition): Project {
    return this.withinLimit(id, () => {
      const project = this.projects.get(id)
        ? this.find(accountId, id)
        : this.begin(accountId, id, edition.revision);
      if (project.revision !== edition.revision)
        throw new Refusal(409, "剧本已在别处更新，请重新保存", "newer_revision");

      for (const each of edition.removed) this.removePart(project, each);
      for (const each of edition.characters)
        this.write(this.characters, BLANK_CHARACTER, id, each, each.id);
      for (const each of edition.episodes)
        this.write(this.episodes, BLANK_EPISODE, id, each, each.id);
      for (const each of edition.scenes) {
        if (this.episodes.get(each.episode_id ?? "")?.project_id !== id)
          throw flawed(`a scene of no episode: ${each.id}`);
        this.write(this.scenes, BLANK_SCENE, id, each, each.id);
      }
      const dialog_history = joinMessages(project.dialog_history, edition.messages);
      return this.renew(project, { ...edition.project, dialog_history });
    });
  }

  change(project: Project, changes: Draft<Project>): Project {
    return this.withinLimit(project.id, () => this.renew(project, changes));
  }

  changeEpisode({ id, project_id }: Episode, changes: Draft<Episode>): Episode {
    return this.inProject(project_id, () =>
      this.write(this.episodes, BLANK_EPISODE, project_id, changes, id),
    );
  }

  changeScene({ id, project_id }: Scene, changes: Draft<Scene>): Scene {
    return this.inProject(project_id, () =>
      this.write(this.scenes, BLANK_SCENE, project_id, changes, id),
    );
  }

  remove(project: Project): void {
    this.store.transaction(() => {
      this.removeParts(project);
      this.projects.delete(project.id);
    });
  }

  removeParts(project: Project): void {
    const episodes = this.episodesOf(project);
    const scenes = episodes.flatMap((episode) => this.scenesOf(episode));
    for (const { id } of [...this.charactersOf(project), ...episodes, ...scenes])
      this.removePart(project, id);
  }

  /** Counts again only after a change, as this takes long for thousands of episodes. */
  private countsOf({ id, revision, updated_at }: ListedProject): Counts {
    const edition = `${revision} ${updated_at}`;
    const known = this.counted.get(id);
    if (known?.edition === edition) return known.counts;
    const sceneCounts = this.episodes
      .where("project_id", id)
      .map((episode) => this.scenes.count("episode_id", episode.id));
    const counts = {
      progress: progressOf(sceneCounts),
      character_count: this.characters.count("project_id", id),
      episode_count: sceneCounts.length,
      scene_count: sceneCounts.reduce((total, count) => total + count, 0),
    };
    this.counted.set(id, { edition, counts });
    return counts;
  }

  private owns(accountId: string, { project_id }: Episode | Scene): boolean {
    return this.projects.get(project_id)?.user_id === accountId;
  }

  private begin(accountId: string, id: string, revision: number): Project {
    if (revision > 0) throw new Refusal(404, "剧本不存在");
    return this.add(accountId, {}, id);
  }

  private write<T extends Part>(
    collection: Collection<T>,
    blank: Omit<T, keyof Part>,
    project_id: string,
    draft: Draft<T>,
    id: string = randomUUID(),
  ): T {
    const former = collection.get(id);
    if (former && former.project_id !== project_id) throw flawed(`of another project: ${id}`);
    const born = former ?? { ...blank, ...this.born(id), project_id };
    const part = { ...born, ...draft, updated_at: this.now() } as T;
    collection.put(part);
    return part;
  }

  private inProject<T>(id: string, work: () => T): T {
    return this.withinLimit(id, () => {
      const result = work();
      const project = this.projects.get(id);
      if (project) this.renew(project, {});
      return result;
    });
  }

  /**
   * Undoes the work if it fails or makes the script too long. A script that is too long already may change,
   * but not grow.
   */
  private withinLimit<R>(projectId: string, work: () => R): R {
    return this.store.transaction(() => {
      const most = Math.max(this.longest, this.sizeOf(projectId));
      const result = work();
      if (this.sizeOf(projectId) > most)
        throw new Refusal(413, "剧本太长了，放不下新的内容，请先删掉一些场景");
      return result;
    });
  }

  private sizeOf(projectId: string): number {
    const parts = [this.characters, this.episodes, this.scenes] as Collection<Part>[];
    return parts.reduce(
      (total, each) => total + each.size("project_id", projectId),
      this.projects.size("id", projectId),
    );
  }

  private renew(project: Project, changes: Draft<Project>): Project {
    const changed = {
      ...project,
      ...changes,
      revision: project.revision + 1,
      updated_at: this.now(),
    };
    this.projects.put(changed);
    return changed;
  }

  private removePart(project: Project, id: string): void {
    for (const parts of [this.characters, this.episodes, this.scenes])
      if (parts.get(id)?.project_id === project.id) parts.delete(id);
  }

  private born(id: string) {
    const now = this.now();
    return { id, created_at: now, updated_at: now };
  }

  private now(): string {
    return new Date(this.clock()).toISOString();
  }
}

function joinMessages(
  history: readonly unknown[],
  messages: readonly Record<string, unknown>[],
): unknown[] {
  const byId = new Map(
    [...(history as Record<string, unknown>[]), ...messages].map((message) => [
      message.id,
      message,
    ]),
  );
  return [...byId.values()];
}

function progressOf(sceneCounts: readonly number[]): string {
  if (sceneCounts.length === 0) return "draft";
  return sceneCounts.includes(0) ? "in_progress" : "completed";
}
