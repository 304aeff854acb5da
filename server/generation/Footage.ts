import type { Episode, Scene, Shot } from "../scripts/Project";
import type { Projects } from "../scripts/Projects";
import type { Collection, Store } from "../store";

export interface ShotPlace {
  readonly sceneId: string;
  readonly number: number;
}

/**
 * Keeps in people's scripts what is made for them. Scripts that live on a phone only have scenes
 * and episodes unknown here: for those there is nothing to keep.
 */
export class Footage {
  private readonly scenes: Collection<Scene>;
  private readonly episodes: Collection<Episode>;

  constructor(
    store: Store,
    private readonly projects: Projects,
  ) {
    this.scenes = store.collection("scenes");
    this.episodes = store.collection("episodes");
  }

  /** Refuses scenes of other people. */
  findScene(accountId: string, id: string): Scene | undefined {
    return this.scenes.get(id) && this.projects.findScene(accountId, id);
  }

  changeShot(accountId: string, { sceneId, number }: ShotPlace, changes: Partial<Shot>): void {
    const scene = this.findScene(accountId, sceneId);
    if (!scene) return;
    const shots = scene.shots.map((shot) =>
      shot.shot_number === number ? { ...shot, ...changes } : shot,
    );
    this.projects.changeScene(scene, { shots });
  }

  finishEpisode(accountId: string, id: string, final_video_url: string): void {
    if (!this.episodes.get(id)) return;
    this.projects.changeEpisode(this.projects.findEpisode(accountId, id), { final_video_url });
  }
}
