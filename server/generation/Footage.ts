/*
 * Links generation jobs to the shots of a script: it gathers the people whom a shot needs,
 * remembers what the shot was like, and later writes the results back. A job calls remember first
 * and hands the place it got to addPictures or addClip at the end. Since the script may change in
 * between, the writing methods read the scene again, and changeShot drops results whose shot is
 * gone or has another description.
 */
import type { Episode, Scene, Shot } from "../scripts/Project";
import { taleOf } from "../aiStandIn/screenwriter/story/tales";
import type { StoredSource } from "./Assets";
import type { ShotPlace } from "./ShotPlace";
import type { Projects } from "../scripts/Projects";
import type { Collection, Store } from "../store";

type FinishedFilm = Pick<Episode, "final_video_url" | "final_video_clips">;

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
    // Looks first whether the scene exists, so that one deleted during a job gives undefined. The
    // projects then check whose it is.
    return this.scenes.get(id) && this.projects.findScene(accountId, id);
  }

  /**
   * Matches faces with characters by position. If the text names two characters and there is one
   * face, the face gets the first one's description, and the second is passed on by id.
   */
  castIn(accountId: string, sceneId: string, text: string, faces: readonly string[]) {
    const scene = this.findScene(accountId, sceneId);
    const project = scene && this.projects.find(accountId, scene.project_id);
    const age = project && taleOf(project.genre).isAncient ? "古装" : "";
    // Every text includes the empty string, so a character without a name has to be left out. The
    // order is that of first mention.
    const named = (project ? this.projects.charactersOf(project) : [])
      .filter(({ name }) => name && text.includes(name))
      .toSorted((a, b) => text.indexOf(a.name) - text.indexOf(b.name));
    // With more faces than named characters, the surplus faces get only the age, or empty words.
    const words = (index: number) => [age, named[index]?.description].filter(Boolean).join("，");
    const sources: StoredSource[] = [
      ...faces.map((url, index) => ({ url, isFace: true, words: words(index) })),
      ...named
        .slice(faces.length)
        .map(({ id }, index) => ({ name: id, words: words(faces.length + index) })),
    ];
    // Removes people's names, as they may contain words for things: 林海 is a person and no sea.
    const seen = named.reduce((rest, { name }) => rest.replaceAll(name, ""), text);
    return { sources, seen, setting: sceneId };
  }

  remember(accountId: string, place: ShotPlace): ShotPlace {
    const shot = shotIn(this.findScene(accountId, place.sceneId), place);
    return {
      ...place,
      description: shot?.description,
      images: shot?.generated_images,
      clip: shot?.generated_video_url,
    };
  }

  /** Replaces the pictures that the shot had when the task began. Pictures added since then stay. */
  addPictures(accountId: string, place: ShotPlace, images: string[], ratio: string): void {
    const present = shotIn(this.findScene(accountId, place.sceneId), place);
    // With a.jpg remembered, a.jpg and b.jpg present and c.jpg new, the shot ends up with c.jpg
    // and b.jpg. If no pictures were remembered, all present ones stay.
    const newer = present?.generated_images.filter((url) => !place.images?.includes(url)) ?? [];
    this.changeShot(accountId, place, {
      generated_images: [...images, ...newer],
      selected_image_url: images[0],
      image_ratio: ratio,
      image_generation_status: "completed",
    });
  }

  /** Does nothing if the shot's clip has changed since the task began. */
  addClip(accountId: string, place: ShotPlace, clip: Partial<Shot>): void {
    const present = shotIn(this.findScene(accountId, place.sceneId), place);
    // An empty string and a missing clip count as the same.
    if ((present?.generated_video_url || undefined) !== (place.clip || undefined)) return;
    this.changeShot(accountId, place, { ...clip, video_generation_status: "completed" });
  }

  choosePicture(accountId: string, place: ShotPlace, selected_image_url: string): void {
    const present = shotIn(this.findScene(accountId, place.sceneId), place);
    if (present?.generated_images.includes(selected_image_url))
      this.changeShot(accountId, place, { selected_image_url });
  }

  changeShot(accountId: string, place: ShotPlace, changes: Partial<Shot>): void {
    const { sceneId, description } = place;
    const scene = this.findScene(accountId, sceneId);
    const found = shotIn(scene, place);
    // A place without a description is matched by its number alone, as the shot's description is
    // then compared with itself.
    if (!scene || !found || (description ?? found.description) !== found.description) return;
    // If the shot has no picture, it was planned anew while the clip was made.
    const hasPicture = found.selected_image_url || found.generated_images.length > 0;
    if (changes.generated_video_url && !hasPicture) return;
    // Compares by identity, so just the found shot changes, even if another has its number.
    const shots = scene.shots.map((shot) => (shot === found ? { ...shot, ...changes } : shot));
    this.projects.changeScene(scene, { shots });
  }

  finishEpisode(accountId: string, id: string, film: FinishedFilm): void {
    // An episode that was deleted while its film was made ends the matter quietly.
    if (!this.episodes.get(id)) return;
    this.projects.changeEpisode(this.projects.findEpisode(accountId, id), film);
  }
}

const shotIn = (scene: Scene | undefined, { number }: ShotPlace): Shot | undefined =>
  scene?.shots.find(({ shot_number }) => shot_number === number);
