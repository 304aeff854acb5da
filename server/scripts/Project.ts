/** The records of a script, under the names by which the API gives them. */

interface Dated {
  readonly id: string;
  readonly created_at: string;
  readonly updated_at: string;
}

export interface Project extends Dated {
  readonly user_id: string;
  readonly title: string;
  readonly description: string;
  readonly genre: string;
  readonly status: string;
  readonly cover_image_url: string;
  /** The chat with the assistant, as the app wrote it. */
  readonly dialog_history: readonly unknown[];
  /** What an app keeps with the script for itself, such as where it was bought. */
  readonly settings?: unknown;
  /** Counts the changes: an app that doesn't know the latest can't save over it. */
  readonly revision: number;
}

export interface Part extends Dated {
  readonly project_id: string;
}

export interface Character extends Part {
  /** Its place in the cast. */
  readonly position: number;
  readonly name: string;
  readonly role: string;
  readonly description: string;
  readonly tags: readonly string[];
  readonly face_id?: string;
  readonly avatar_url?: string;
  readonly personality?: string;
  readonly background?: string;
  readonly appearance?: string;
}

export interface Episode extends Part {
  readonly episode_number: number;
  readonly title: string;
  readonly description: string;
  readonly status: string;
  readonly duration_minutes: number;
  readonly final_video_url: string;
  /** What the film was joined from, in order. */
  readonly final_video_clips: readonly string[];
  readonly thumbnail_url: string;
}

export interface Scene extends Part {
  readonly episode_id: string;
  readonly scene_number: number;
  readonly location: string;
  readonly time_of_day: string;
  readonly description: string;
  readonly stage_direction: string;
  readonly dialogues: readonly Dialogue[];
  readonly shots: readonly Shot[];
}

export interface Dialogue {
  readonly id: string;
  readonly character_id: string;
  readonly character_name: string;
  readonly content: string;
  readonly emotion: string;
  readonly action: string;
}

export interface Shot {
  readonly shot_number: number;
  readonly shot_type: string;
  /** In seconds. */
  readonly duration: number;
  readonly description: string;
  readonly image_prompt: string;
  readonly video_prompt: string;
  readonly image_generation_status: string;
  readonly video_generation_status: string;
  readonly generated_images: readonly string[];
  readonly selected_image_url?: string;
  /** Of all its pictures, such as "9:16". */
  readonly image_ratio?: string;
  readonly generated_video_url?: string;
  /** The picture that the video was made from, and its shape. */
  readonly video_image_url?: string;
  readonly video_ratio?: string;
}

/** What a record needs to begin with; the rest is filled in. */
export type Draft<T extends Dated> = Partial<Omit<T, keyof Part>>;

type Identified<T extends Dated> = Draft<T> & { readonly id: string };

/** What an app changed in a script since the revision that it names. */
export interface Edition {
  readonly revision: number;
  readonly project: Draft<Project>;
  readonly characters: readonly Identified<Character>[];
  readonly episodes: readonly Identified<Episode>[];
  readonly scenes: readonly Identified<Scene>[];
  readonly messages: readonly Record<string, unknown>[];
  /** Ids of characters, episodes and scenes. */
  readonly removed: readonly string[];
}
