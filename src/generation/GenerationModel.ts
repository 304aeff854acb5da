import { getLimitConfig, getLimitConfigAll, ModelType } from "../api/generation";
import { readList, RecordReader } from "../kernel/RecordReader";

export type WorkKind = keyof typeof ModelType;

/** Whether a model takes something from the person. */
export type Need = "none" | "optional" | "required";

export interface Choice<Value> {
  /** As requests name it. */
  readonly value: Value;
  readonly label: string;
  /** Of pictures, in pixels. */
  readonly width?: number;
  readonly height?: number;
}

/** A ready-made effect, which comes with its own resolution and length, and needs no words. */
export interface EffectSceneItem {
  readonly name: string;
  readonly value: string;
  readonly resolution: string;
  /** In seconds. */
  readonly duration: number;
}

/** What a model makes, and what can be chosen for it. A list without choices leaves the matter to the model. */
export interface GenerationModel {
  readonly id: string;
  /** What requests call it. */
  readonly wireName: string;
  readonly name: string;
  readonly detail: string;
  readonly iconUrl: string;
  readonly references: Need;
  readonly mostReferences: number;
  readonly firstFrame: Need;
  readonly lastFrame: Need;
  readonly audio: Need;
  /** Such as "16:9", or "16:9-2K" where a quality belongs to it. */
  readonly ratios: Choices<string>;
  readonly resolutions: Choices<string>;
  /** In seconds. */
  readonly durations: Choices<number>;
  /** Of its pictures, in pixels, unless the chosen ratio has its own. */
  readonly width?: number | undefined;
  readonly height?: number | undefined;
  readonly mostPictures: number;
  readonly scenes: readonly EffectSceneItem[];
}

export interface Choices<Value> {
  readonly all: readonly Choice<Value>[];
  /** The one to begin with; none where there is no choice. */
  readonly usual: Value | undefined;
}

const USUAL_MOST_PICTURES = 8;

/** The models on offer; to make a post's work again, also those that made older ones. */
export async function loadModels(
  kind: WorkKind,
  { forPost = false } = {},
): Promise<readonly GenerationModel[]> {
  const fetch = forPost ? getLimitConfigAll : getLimitConfig;
  const models = (await fetch(ModelType[kind])).flatMap((record) => readModel(record) ?? []);
  // A picture model may come without ratios. It gets those of the first model that has some.
  const ratios = models.find((model) => model.ratios.all.length > 0)?.ratios;
  if (kind === "video" || !ratios) return models;
  return models.map((model) => (model.ratios.all.length > 0 ? model : { ...model, ratios }));
}

/** Nothing for a record that doesn't say what it offers. */
export function readModel(record: RecordReader): GenerationModel | undefined {
  const id = record.filledText("id");
  const detail = record.inner("config_detail");
  const items = readList(detail.value("config"), (item) => item);
  if (!id || !record.value("config_detail")) return undefined;

  const named = (kind: string) => items.findLast((item) => item.text("id") === kind);
  const mediaOf = (kind: string) => readMedia(named(kind));
  const references = mediaOf("reference_image");
  const mostPictures = named("task_num")?.integer("value") ?? 0;
  return {
    id,
    wireName: record.filledText("nameId", "name_id") ?? id,
    name: record.filledText("name") ?? id,
    detail: detail.text("name_detail"),
    iconUrl: detail.text("icon"),
    references: references.need,
    mostReferences: references.most,
    firstFrame: mediaOf("first_frame").need,
    lastFrame: mediaOf("last_frame").need,
    audio: mediaOf("audio_url").need,
    ratios: readChoices(named("image_ratio") ?? named("ratio"), readText),
    resolutions: readChoices(named("resolution"), readText),
    durations: readChoices(named("duration"), readSeconds),
    width: named("width")?.optionalInteger("value"),
    height: named("height")?.optionalInteger("value"),
    mostPictures: mostPictures > 0 ? mostPictures : USUAL_MOST_PICTURES,
    scenes: named("effect_scene")?.list("value", readScene) ?? [],
  };
}

/** Switches are on at 1; one that is missing leaves the medium usable. */
function readMedia(item: RecordReader | undefined): { need: Need; most: number } {
  const switches = new Map(
    item?.list("value", (each) => [each.text("type"), each.optionalInteger("value")] as const),
  );
  if (!item || (switches.get("isCanUse") ?? 1) !== 1) return { need: "none", most: 0 };
  const need = switches.get("isRequired") === 1 ? "required" : "optional";
  return { need, most: switches.get("referenceImageMaxCount") ?? 1 };
}

function readChoices<Value extends string | number>(
  item: RecordReader | undefined,
  read: (record: RecordReader) => Value | undefined,
): Choices<Value> {
  const all = item?.list("limit", (choice): Choice<Value> => {
    const value = read(choice);
    if (value === undefined) throw new TypeError("Not a choice");
    return {
      value,
      label: choice.filledText("label") ?? (typeof value === "number" ? `${value}s` : value),
      width: choice.optionalInteger("width"),
      height: choice.optionalInteger("height"),
    };
  });
  const choices = (all ?? [])
    .filter(({ value }, index, list) => list.findIndex((each) => each.value === value) === index)
    // Texts stay as they came.
    .toSorted((one, other) => Number(one.value) - Number(other.value) || 0);
  const usual = choices.find(({ value }) => String(value) === item?.text("defaultValue"));
  return { all: choices, usual: (usual ?? choices[0])?.value };
}

const readText = (choice: RecordReader) => choice.filledText("value");
const readSeconds = (choice: RecordReader) => choice.optionalInteger("value");

function readScene(scene: RecordReader): EffectSceneItem {
  const [name, value, resolution] = ["name", "value", "resolution"].map((key) =>
    scene.filledText(key),
  );
  if (!name || !value || !resolution) throw new TypeError("Not a scene");
  return { name, value, resolution, duration: scene.integer("duration") };
}
