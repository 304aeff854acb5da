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

  rewrite(script: unknown, instructions: string) {
    return this.workers.work("rewrite", { script, instructions });
  }

  async writeEpisode(
    accountId: string,
    id: string,
    notes?: Parameters<Screenwriter["writeEpisode"]>[2],
  ) {
    const episode = this.projects.findEpisode(accountId, id);
    const project = this.projects.find(accountId, episode.project_id);
    const copy = {
      projects: [{ ...project, dialog_history: [] }],
      characters: this.projects.charactersOf(project),
      episodes: [episode],
    };
    return this.workers.work("writeEpisode", { accountId, id, notes, copy });
  }

  close(): Promise<void> {
    return this.workers.close();
  }
}
