import type { Episode, Scene, Shot } from "../scripts/Project";
import { taleOf } from "../aiStandIn/screenwriter/story/tales";
import type { StoredSource } from "./Assets";
import type { ShotPlace } from "./ShotPlace";
import type { Projects } from "../scripts/Projects";
import type { Collection, Store } from "../store";

type FinishedFilm = Pick<Episode, "final_video_url" | "final_video_clips">;

/**
 * Puts pictures and videos into the shots of scripts for which they were made. Does nothing for a script that
 * lies only on a phone, as its scenes and episodes are unknown here.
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

  /**
   * The people in a shot, in the order in which its text names them, and what else it shows. People look the
   * same in every shot of a script: like the face that was chosen for them, or else as their description
   * says.
   */
  castIn(accountId: string, sceneId: string, text: string, faces: readonly string[]) {
    const scene = this.findScene(accountId, sceneId);
    const project = scene && this.projects.find(accountId, scene.project_id);
    const age = project && taleOf(project.genre).isAncient ? "古装" : "";
    const named = (project ? this.projects.charactersOf(project) : [])
      .filter(({ name }) => name && text.includes(name))
      .toSorted((a, b) => text.indexOf(a.name) - text.indexOf(b.name));
    const words = (index: number) => [age, named[index]?.description].filter(Boolean).join("，");
    const sources: StoredSource[] = [
      ...faces.map((url, index) => ({ url, isFace: true, words: words(index) })),
      ...named
        .slice(faces.length)
        .map(({ id }, index) => ({ name: id, words: words(faces.length + index) })),
    ];
    // Leaves out the names, as one may contain the word for a thing: 林海 is a person and no sea.
    const seen = named.reduce((rest, { name }) => rest.replaceAll(name, ""), text);
    return { sources, seen, setting: sceneId };
  }

  /**
   * Adds to a shot's place what the shot is like now, to notice later if it has changed. Refuses scenes of
   * other people.
   */
  remember(accountId: string, place: ShotPlace): ShotPlace {
    const shot = shotIn(this.findScene(accountId, place.sceneId), place);
    return {
      ...place,
      description: shot?.description,
      images: shot?.generated_images,
      clip: shot?.generated_video_url,
    };
  }

  /**
   * Puts new pictures in the place of those that the shot had when the task began. Pictures added since then
   * stay.
   */
  addPictures(accountId: string, place: ShotPlace, images: string[], ratio: string): void {
    const present = shotIn(this.findScene(accountId, place.sceneId), place);
    const newer = present?.generated_images.filter((url) => !place.images?.includes(url)) ?? [];
    this.changeShot(accountId, place, {
      generated_images: [...images, ...newer],
      selected_image_url: images[0],
      image_ratio: ratio,
      image_generation_status: "completed",
    });
  }

  /** Gives the shot its new clip, unless it has got another one since the task began. */
  addClip(accountId: string, place: ShotPlace, clip: Partial<Shot>): void {
    const present = shotIn(this.findScene(accountId, place.sceneId), place);
    if ((present?.generated_video_url || undefined) !== (place.clip || undefined)) return;
    this.changeShot(accountId, place, { ...clip, video_generation_status: "completed" });
  }

  /** Notes which picture was chosen, unless the shot no longer has it. */
  choosePicture(accountId: string, place: ShotPlace, selected_image_url: string): void {
    const present = shotIn(this.findScene(accountId, place.sceneId), place);
    if (present?.generated_images.includes(selected_image_url))
      this.changeShot(accountId, place, { selected_image_url });
  }

  /** Changes the shot, unless a new plan has put another one under its number since. */
  changeShot(accountId: string, place: ShotPlace, changes: Partial<Shot>): void {
    const { sceneId, description } = place;
    const scene = this.findScene(accountId, sceneId);
    const found = shotIn(scene, place);
    if (!scene || !found || (description ?? found.description) !== found.description) return;
    // A clip is made from a picture: a shot without one was planned anew meanwhile.
    const hasPicture = found.selected_image_url || found.generated_images.length > 0;
    if (changes.generated_video_url && !hasPicture) return;
    const shots = scene.shots.map((shot) => (shot === found ? { ...shot, ...changes } : shot));
    this.projects.changeScene(scene, { shots });
  }

  finishEpisode(accountId: string, id: string, film: FinishedFilm): void {
    if (!this.episodes.get(id)) return;
    this.projects.changeEpisode(this.projects.findEpisode(accountId, id), film);
  }
}

const shotIn = (scene: Scene | undefined, { number }: ShotPlace): Shot | undefined =>
  scene?.shots.find(({ shot_number }) => shot_number === number);
