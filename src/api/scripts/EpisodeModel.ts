/*
 * Holds an episode with its scenes and converts both from and to maps. `fromMap` hands the scene
 * records to `SceneModel.fromMap`, and `toMap` calls the `toMap` of each scene in turn.
 */
import type { RecordReader } from "../../kernel/RecordReader";
import { ImmutableRecord } from "./ImmutableRecord";
import { SceneModel } from "./SceneModel";

export class EpisodeModel extends ImmutableRecord {
  readonly id: string = "";
  readonly episodeNumber: number = 0;
  readonly title: string = "";
  readonly description: string = "";
  readonly scenes: readonly SceneModel[] = [];
  /**
   * A missing time is read as 1970 too, so `toMap` can call `getTime` without a check. A scene's
   * times stay undefined instead.
   */
  readonly createdAt: Date = new Date(0);
  readonly updatedAt: Date = new Date(0);
  readonly projectId?: string;
  readonly status: string = "draft";
  readonly durationMinutes?: number;
  readonly finalVideoUrl?: string;
  /** The clips that the final video was joined from, in order; empty if unknown. */
  readonly finalVideoClips: readonly string[] = [];
  readonly thumbnailUrl?: string;

  constructor(fields: Partial<EpisodeModel> = {}) {
    super();
    Object.assign(this, fields);
  }

  /**
   * Takes camelCase and snake_case names. An empty status becomes "draft" as well, which is why
   * `||` stands there and not `??`.
   */
  static fromMap(record: RecordReader): EpisodeModel {
    return new EpisodeModel({
      id: record.text("id"),
      episodeNumber: record.integer("episodeNumber", "episode_number"),
      title: record.text("title"),
      description: record.text("description", "summary"),
      scenes: record.list("scenes", SceneModel.fromMap),
      createdAt: record.date("createdAt", "created_at") ?? new Date(0),
      updatedAt: record.date("updatedAt", "updated_at") ?? new Date(0),
      projectId: record.optionalText("projectId", "project_id"),
      status: record.text("status") || "draft",
      durationMinutes: record.optionalInteger("durationMinutes", "duration_minutes"),
      finalVideoUrl: record.filledText("finalVideoUrl", "final_video_url"),
      finalVideoClips: record.texts("finalVideoClips", "final_video_clips"),
      thumbnailUrl: record.filledText("thumbnailUrl", "thumbnail_url"),
    });
  }

  /**
   * The order matters: the spread copies the fields as they are, then the scenes and times replace
   * their copies. Without the call on each scene, the scenes' own times would stay `Date` objects.
   */
  toMap() {
    return {
      ...this,
      scenes: this.scenes.map((scene) => scene.toMap()),
      createdAt: this.createdAt.getTime(),
      updatedAt: this.updatedAt.getTime(),
    };
  }
}
