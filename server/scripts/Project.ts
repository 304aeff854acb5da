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
  /** The messages between the user and the script assistant, in the app's own form. */
  readonly dialog_history: readonly unknown[];
  /** Data that only the app reads, such as the market offer that the script came from. */
  readonly settings?: unknown;
  /** `Projects.save` refuses changes made on top of another revision. */
  readonly revision: number;
}

export interface Part extends Dated {
  readonly project_id: string;
}

export interface Character extends Part {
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
  /** The clips that were joined into the final video, in their order. */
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
  readonly image_ratio?: string;
  readonly generated_video_url?: string;
  /** The picture from which the video was made, and the video's aspect ratio. */
  readonly video_image_url?: string;
  readonly video_ratio?: string;
}

/** In an existing record, fields that are left out stay as they are. */
export type Draft<T extends Dated> = Partial<Omit<T, keyof Part>>;

type Identified<T extends Dated> = Draft<T> & { readonly id: string };

/** An app's changes to a script, made on top of `revision`. */
export interface Edition {
  readonly revision: number;
  readonly project: Draft<Project>;
  readonly characters: readonly Identified<Character>[];
  readonly episodes: readonly Identified<Episode>[];
  readonly scenes: readonly Identified<Scene>[];
  readonly messages: readonly Record<string, unknown>[];
  /** The ids of deleted characters, episodes and scenes. */
  readonly removed: readonly string[];
}
