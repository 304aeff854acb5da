/*
 * Hands writing jobs to child processes, together with copies of the records that they work on.
 * Each method first finds the records under the account, which happens in this process, and then
 * sends only those that the job concerns. `copyOf` supplies the project and its characters, and
 * the callers add episodes or scenes. Nothing is saved here.
 */
import type { Project } from "../../scripts/Project";
import type { Projects } from "../../scripts/Projects";
import type { Screenwriter } from "./Screenwriter";
import { Workers } from "../../workers/Workers";
import type { JOBS } from "./jobs";

/** A job that takes longer fails. */
const LONGEST_MS = 30_000;

/** Runs the screenwriter's long jobs in child processes, so that they don't hold up the server. */
export class WritingRoom {
  private readonly workers = new Workers<typeof JOBS>(
    new URL("./jobs.ts", import.meta.url),
    LONGEST_MS,
  );

  constructor(private readonly projects: Projects) {}

  async outline(accountId: string, wish: string, projectId: string | undefined) {
    // Without a project there is nothing to copy, so the job starts from the wish alone.
    if (!projectId) return this.workers.work("outline", { accountId, wish, projectId, copy: {} });
    const project = this.projects.find(accountId, projectId);
    const episodes = this.projects.episodesOf(project);
    const scenes = episodes.flatMap((episode) => this.projects.scenesOf(episode));
    const copy = { ...this.copyOf(project), episodes, scenes };
    return this.workers.work("outline", { accountId, wish, projectId, copy });
  }

  async planScene(accountId: string, id: string) {
    const scene = this.projects.findScene(accountId, id);
    const project = this.projects.find(accountId, scene.project_id);
    // Holds just the scene to be planned, not its neighbours or its episode.
    const copy = { ...this.copyOf(project), scenes: [scene] };
    return this.workers.work("planScene", { accountId, id, copy });
  }

  rewrite(script: unknown, instructions: string) {
    return this.workers.work("rewrite", { script, instructions });
  }

  /**
   * The type of `notes` is taken from `Screenwriter.writeEpisode`, so both signatures stay in
   * step.
   */
  async writeEpisode(
    accountId: string,
    id: string,
    notes?: Parameters<Screenwriter["writeEpisode"]>[2],
  ) {
    const episode = this.projects.findEpisode(accountId, id);
    const project = this.projects.find(accountId, episode.project_id);
    const copy = { ...this.copyOf(project), episodes: [episode] };
    return this.workers.work("writeEpisode", { accountId, id, notes, copy });
  }

  /**
   * The project goes into a list, like the other records. Its `dialog_history` is emptied in the
   * copy only, so a job can't rely on earlier conversation.
   */
  private copyOf(project: Project) {
    return {
      projects: [{ ...project, dialog_history: [] }],
      characters: this.projects.charactersOf(project),
    };
  }

  close(): Promise<void> {
    return this.workers.close();
  }
}
