/*
 * Holds one shot of a scene, with the prompts, states and results of its picture and its video,
 * and converts it from and to maps. The maps use snake_case names alone, so `toMap` lists the
 * fields one by one instead of spreading the object as the other models do.
 */
import type { RecordReader } from "../../kernel/RecordReader";
import { ImmutableRecord } from "./ImmutableRecord";

export class ShotModel extends ImmutableRecord {
  readonly shotNumber: number = 0;
  readonly shotType: string = "";
  /** In seconds. */
  readonly duration: number = 0;
  readonly description: string = "";
  readonly imagePrompt: string = "";
  readonly videoPrompt: string = "";
  /**
   * An empty state in a record is read as "pending" too, the same for the video.
   */
  readonly imageGenerationStatus: string = "pending";
  readonly videoGenerationStatus: string = "pending";
  readonly generatedImages: readonly string[] = [];
  readonly selectedImageUrl?: string;
  /** Such as "9:16". */
  readonly imageRatio?: string;
  readonly generatedVideoUrl?: string;
  /** The picture that the video was made from. */
  readonly videoImageUrl?: string;
  readonly videoRatio?: string;

  constructor(fields: Partial<ShotModel> = {}) {
    super();
    Object.assign(this, fields);
  }

  /**
   * The names must match those in `toMap`. A new field that is left out on either side gets lost
   * when a shot is written and read again, and TypeScript doesn't complain, since the constructor
   * takes a `Partial`.
   */
  static fromMap(record: RecordReader): ShotModel {
    return new ShotModel({
      shotNumber: record.integer("shot_number"),
      shotType: record.text("shot_type"),
      duration: record.integer("duration"),
      description: record.text("description"),
      imagePrompt: record.text("image_prompt"),
      videoPrompt: record.text("video_prompt"),
      imageGenerationStatus: record.text("image_generation_status") || "pending",
      videoGenerationStatus: record.text("video_generation_status") || "pending",
      generatedImages: record.texts("generated_images"),
      selectedImageUrl: record.filledText("selected_image_url"),
      imageRatio: record.filledText("image_ratio"),
      generatedVideoUrl: record.filledText("generated_video_url"),
      videoImageUrl: record.filledText("video_image_url"),
      videoRatio: record.filledText("video_ratio"),
    });
  }

  /**
   * The list of pictures is passed on as it is, not copied, so whoever changes it in the map
   * changes this shot too.
   */
  toMap() {
    return {
      shot_number: this.shotNumber,
      shot_type: this.shotType,
      duration: this.duration,
      description: this.description,
      image_prompt: this.imagePrompt,
      video_prompt: this.videoPrompt,
      image_generation_status: this.imageGenerationStatus,
      video_generation_status: this.videoGenerationStatus,
      generated_images: this.generatedImages,
      selected_image_url: this.selectedImageUrl,
      image_ratio: this.imageRatio,
      generated_video_url: this.generatedVideoUrl,
      video_image_url: this.videoImageUrl,
      video_ratio: this.videoRatio,
    };
  }
}
