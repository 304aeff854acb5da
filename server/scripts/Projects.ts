import { randomUUID } from "node:crypto";
import type { Character, Draft, Episode, Project, Scene } from "./Project";
import { Refusal } from "../Refusal";
import type { Collection, Store } from "../store";

/** People's scripts. A change anywhere in a script makes its project the latest. */
export class Projects {
  private readonly projects: Collection<Project>;
  private readonly characters: Collection<Character>;
  private readonly episodes: Collection<Episode>;
  private readonly scenes: Collection<Scene>;

  constructor(
    private readonly store: Store,
    private readonly clock: () => number,
  ) {
    this.projects = store.collection("projects");
    this.characters = store.collection("characters");
    this.episodes = store.collection("episodes");
    this.scenes = store.collection("scenes");
  }

  /** The last changed first. */
  of(accountId: string): Project[] {
    return this.projects
      .where("user_id", accountId)
      .toSorted((one, other) => other.updated_at.localeCompare(one.updated_at));
  }

  /** Refuses what isn't the caller's as if it weren't there. */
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

  /** The project without the chat that led to it, and with the size of what belongs to it. */
  summaryOf(project: Project) {
    const { dialog_history: _, ...rest } = project;
    const sceneCounts = this.episodesOf(project).map((episode) => this.scenesOf(episode).length);
    return {
      ...rest,
      character_count: this.charactersOf(project).length,
      episode_count: sceneCounts.length,
      scene_count: sceneCounts.reduce((total, count) => total + count, 0),
      empty_episode_count: sceneCounts.filter((count) => count === 0).length,
    };
  }

  charactersOf(project: Project): Character[] {
    return this.characters.where("project_id", project.id);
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

  add(accountId: string, draft: Draft<Project>): Project {
    const project: Project = {
      title: "未命名剧本",
      description: "",
      genre: "剧情",
      status: "draft",
      cover_image_url: "",
      dialog_history: [],
      ...draft,
      ...this.born(),
      user_id: accountId,
    };
    this.projects.put(project);
    return project;
  }

  addCharacter({ id }: Project, draft: Draft<Character>): Character {
    const character: Character = {
      name: "",
      role: "",
      description: "",
      tags: [],
      ...draft,
      ...this.born(),
      project_id: id,
    };
    this.characters.put(character);
    this.touch(id);
    return character;
  }

  addEpisode({ id }: Project, draft: Draft<Episode>): Episode {
    const episode: Episode = {
      episode_number: 1,
      title: "",
      description: "",
      status: "draft",
      duration_minutes: 0,
      final_video_url: "",
      thumbnail_url: "",
      ...draft,
      ...this.born(),
      project_id: id,
    };
    this.episodes.put(episode);
    this.touch(id);
    return episode;
  }

  addScene({ id, project_id }: Episode, draft: Draft<Scene>): Scene {
    const scene: Scene = {
      scene_number: 1,
      location: "",
      time_of_day: "",
      description: "",
      stage_direction: "",
      dialogues: [],
      shots: [],
      ...draft,
      ...this.born(),
      project_id,
      episode_id: id,
    };
    this.scenes.put(scene);
    this.touch(project_id);
    return scene;
  }

  change(project: Project, changes: Draft<Project>): Project {
    const changed = { ...project, ...changes, updated_at: this.now() };
    this.projects.put(changed);
    return changed;
  }

  changeEpisode(episode: Episode, changes: Draft<Episode>): Episode {
    const changed = { ...episode, ...changes, updated_at: this.now() };
    this.episodes.put(changed);
    this.touch(episode.project_id);
    return changed;
  }

  changeScene(scene: Scene, changes: Draft<Scene>): Scene {
    const changed = { ...scene, ...changes, updated_at: this.now() };
    this.scenes.put(changed);
    this.touch(scene.project_id);
    return changed;
  }

  remove(project: Project): void {
    this.store.transaction(() => {
      this.clear(project);
      this.projects.delete(project.id);
    });
  }

  /** Takes out the cast and all episodes, for an outline that begins anew. */
  clear(project: Project): void {
    for (const { id } of this.charactersOf(project)) this.characters.delete(id);
    for (const episode of this.episodesOf(project)) {
      this.clearScenes(episode);
      this.episodes.delete(episode.id);
    }
  }

  clearScenes(episode: Episode): void {
    for (const { id } of this.scenesOf(episode)) this.scenes.delete(id);
  }

  private owns(accountId: string, { project_id }: Episode | Scene): boolean {
    return this.projects.get(project_id)?.user_id === accountId;
  }

  private touch(projectId: string): void {
    const project = this.projects.get(projectId);
    if (project) this.change(project, {});
  }

  private born() {
    const now = this.now();
    return { id: randomUUID(), created_at: now, updated_at: now };
  }

  private now(): string {
    return new Date(this.clock()).toISOString();
  }
}
