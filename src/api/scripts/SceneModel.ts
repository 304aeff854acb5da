/*
 * Holds a scene with its dialogues and shots and converts it from and to maps. `fromMap` leaves
 * the shots to their own model, but sends the dialogues through `readDialogues`, which also takes
 * bare strings and gives an id to lines that have none.
 */
import { readList, type RecordReader } from "../../kernel/RecordReader";
import { DialogueModel } from "./DialogueModel";
import { ImmutableRecord } from "./ImmutableRecord";
import { ShotModel } from "./ShotModel";

export class SceneModel extends ImmutableRecord {
  readonly id: string = "";
  readonly sceneNumber: number = 0;
  readonly location: string = "";
  readonly timeOfDay: string = "";
  readonly description: string = "";
  readonly dialogues: readonly DialogueModel[] = [];
  readonly stageDirection: string = "";
  readonly episodeId?: string;
  readonly createdAt?: Date;
  readonly updatedAt?: Date;
  readonly shots: readonly ShotModel[] = [];

  constructor(fields: Partial<SceneModel> = {}) {
    super();
    Object.assign(this, fields);
  }

  /**
   * Here the snake_case names come first and win: `scene_number` 3 beats `sceneNumber` 5. One
   * `action` can fill both the description and the stage direction, if their other names are
   * missing.
   */
  static fromMap(record: RecordReader): SceneModel {
    return new SceneModel({
      id: record.text("id"),
      sceneNumber: record.integer("scene_number", "sceneNumber"),
      location: record.text("location"),
      timeOfDay: record.text("time_of_day", "timeOfDay", "time"),
      description: record.text("description", "action"),
      dialogues: readDialogues(record),
      stageDirection: record.text("stage_direction", "stageDirection", "action"),
      episodeId: record.optionalText("episode_id", "episodeId"),
      createdAt: record.date("created_at", "createdAt"),
      updatedAt: record.date("updated_at", "updatedAt"),
      shots: record.list("shots", ShotModel.fromMap),
    });
  }

  toMap() {
    return {
      ...this,
      dialogues: this.dialogues.map((dialogue) => dialogue.toMap()),
      createdAt: this.createdAt?.getTime(),
      updatedAt: this.updatedAt?.getTime(),
      shots: this.shots.map((shot) => shot.toMap()),
    };
  }
}

/**
 * A line without an id gets the scene's id and its place in the list: the second line of "s1"
 * becomes "s1-2". If the scene has no id either, a random one is used, so reading the same record
 * twice gives different ids.
 */
function readDialogues(scene: RecordReader): DialogueModel[] {
  const found = scene.value("dialogues", "dialogue");
  // Anything but a list, such as a single string, counts as no dialogue.
  const lines = Array.isArray(found) ? found : [];
  const records = lines.map((line) => (typeof line === "string" ? { content: line } : line));
  const sceneId = scene.filledText("id") ?? crypto.randomUUID();
  return readList(records, DialogueModel.fromMap).map((dialogue, index) =>
    dialogue.id ? dialogue : dialogue.copyWith({ id: `${sceneId}-${index + 1}` }),
  );
}
