/*
 * Prepares the input of writing jobs, hands it to child processes and shapes what comes back. The
 * account's records are looked up here before a job starts, so the jobs receive their data as
 * input. A new script takes two steps: `outline` drafts it, and `begin` turns the draft into a
 * project with characters and episodes. Only `begin` writes to the store, and only for a new
 * project or when `keepsAtOnce` is set.
 */
import { randomUUID } from "node:crypto";
import type { Project } from "../../scripts/Project";
import type { Projects } from "../../scripts/Projects";
import type { Store } from "../../store";
import { Workers } from "../../workers/Workers";
import type { JOBS } from "./jobs";
import type { Outline } from "./story/writeOutline";

interface Identified {
  readonly id: string;
}

interface Beginning {
  readonly project: Project;
  readonly characters: readonly Identified[];
  readonly episodes: readonly Identified[];
}

/** A job that takes longer fails. */
const LONGEST_MS = 30_000;

/** Writes in child processes, so that long scripts don't hold up the server. */
export class Screenwriter {
  /**
   * When true, `begin` also replaces the parts of an existing project at once.
   */
  keepsAtOnce = false;
  private readonly workers = new Workers<typeof JOBS>(
    new URL("./jobs.ts", import.meta.url),
    LONGEST_MS,
  );

  constructor(
    private readonly store: Store,
    private readonly projects: Projects,
  ) {}

  async outline(accountId: string, wish: string, projectId: string | undefined) {
    const script = projectId ? this.scriptOf(accountId, projectId) : undefined;
    return this.workers.work("outline", { wish, script });
  }

  /** Without a project id, also begins a new project. */
  begin(accountId: string, outline: Outline, projectId?: string): Beginning {
    // For an existing project, the code below saves nothing: the project comes back as stored, and
    // the parts get fresh ids that the store doesn't know.
    if (!projectId || this.keepsAtOnce) return this.keep(accountId, outline, projectId);
    return {
      project: this.projects.find(accountId, projectId),
      characters: outline.characters.map(withId),
      episodes: outline.episodes.map(withId),
    };
  }

  /** `names` are the cast's latest names, which the app may not have saved yet. */
  async writeEpisode(
    accountId: string,
    id: string,
    { names = [], told = "" }: { names?: readonly (string | undefined)[]; told?: string } = {},
  ) {
    // Looks up the episode by account first, so that a stranger's request fails before any job
    // starts.
    const episode = this.projects.findEpisode(accountId, id);
    const project = this.projects.find(accountId, episode.project_id);
    const cast = this.projects.charactersOf(project);
    // `names` follows the order of the stored cast: its second entry renames the second character.
    // An empty or missing entry keeps the stored name.
    const drafts = await this.workers.work("writeScenes", {
      genre: project.genre,
      overview: project.description,
      cast: cast.map((player, index) => ({ ...player, name: names[index] || player.name })),
      title: episode.title,
      description: episode.description,
      told,
    });
    // The scenes get new ids but aren't saved here.
    return { ...episode, scenes: drafts.map(withId) };
  }

  async planScene(accountId: string, id: string) {
    const scene = this.projects.findScene(accountId, id);
    const { genre } = this.projects.find(accountId, scene.project_id);
    return this.workers.work("planShots", { scene, genre });
  }

  /** Saves nothing. */
  rewrite(script: unknown, instructions: string) {
    return this.workers.work("rewrite", { script, instructions });
  }

  close(): Promise<void> {
    return this.workers.close();
  }

  /**
   * Collects the whole script, down to the scenes of each episode, as the basis for a new outline.
   */
  private scriptOf(accountId: string, projectId: string) {
    const project = this.projects.find(accountId, projectId);
    const { title, description, genre } = project;
    return {
      title,
      description,
      genre,
      characters: this.projects.charactersOf(project),
      episodes: this.projects.episodesOf(project).map((episode) => ({
        ...episode,
        episodeNumber: episode.episode_number,
        scenes: this.projects.scenesOf(episode),
      })),
    };
  }

  private keep(accountId: string, outline: Outline, projectId?: string): Beginning {
    const { title, overview: description, genre } = outline;
    // Removing the old parts and adding the new ones belong together: stopping in between would
    // leave the project without its parts.
    return this.store.transaction(() => {
      const project = projectId
        ? this.projects.find(accountId, projectId)
        : this.projects.add(accountId, { title, description, genre });
      // Makes the outline replace what the project had, instead of adding to it.
      this.projects.removeParts(project);
      return {
        project,
        characters: outline.characters.map((player) => this.projects.addCharacter(project, player)),
        episodes: outline.episodes.map(({ summary, ...episode }) =>
          this.projects.addEpisode(project, { ...episode, description: summary }),
        ),
      };
    });
  }
}

/**
 * The id comes last, so it replaces one that the part may already have.
 */
const withId = <Part extends object>(part: Part) => ({ ...part, id: randomUUID() as string });
