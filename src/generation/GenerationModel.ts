/*
 * Turns the server's records of image and video models into the values that a form can offer.
 * loadModels fetches the records for one kind of work and passes each through readModel, which
 * looks up the items of a model's configuration by id. readMedia turns an item's switches into a
 * need and a count, while readChoices turns its list into choices with a default. Image models
 * without ratios borrow those of the first model that has some, so this step comes last, when the
 * complete list is known.
 */
import { getLimitConfig, getLimitConfigAll, ModelType } from "../api/generation";
import { readList, RecordReader } from "../kernel/RecordReader";

export type WorkKind = keyof typeof ModelType;

/**
 * "none" also stands for an item that is missing from the configuration or switched off.
 */
export type Need = "none" | "optional" | "required";

export interface Choice<Value> {
  readonly value: Value;
  readonly label: string;
  /** The size of the pictures, in pixels. */
  readonly width?: number;
  readonly height?: number;
}

/** A ready-made video effect. It has its own resolution and length, and needs no prompt. */
export interface EffectSceneItem {
  readonly name: string;
  readonly value: string;
  readonly resolution: string;
  /** In seconds. */
  readonly duration: number;
}

export interface GenerationModel {
  readonly id: string;
  /** The model's name in requests. */
  readonly wireName: string;
  readonly name: string;
  readonly detail: string;
  readonly iconUrl: string;
  readonly references: Need;
  /**
   * 0 if `references` is "none", and 1 if the model takes references but states no count.
   */
  readonly mostReferences: number;
  readonly firstFrame: Need;
  readonly lastFrame: Need;
  readonly audio: Need;
  /** Such as "16:9", or "16:9-2K" if a quality is part of it. */
  readonly ratios: Choices<string>;
  readonly resolutions: Choices<string>;
  /** In seconds. */
  readonly durations: Choices<number>;
  /** The size of the pictures in pixels, unless the chosen ratio has its own. */
  readonly width?: number | undefined;
  readonly height?: number | undefined;
  /**
   * Above 0 even if the server states nothing, because readModel then puts in
   * `USUAL_MOST_PICTURES`.
   */
  readonly mostPictures: number;
  readonly scenes: readonly EffectSceneItem[];
}

/**
 * Unless `all` is empty, `usual` is the value of one of its entries. Code that replaces the
 * default must pick from `all` too, as readModel does.
 */
export interface Choices<Value> {
  readonly all: readonly Choice<Value>[];
  /** The default; undefined if there are no choices. */
  readonly usual: Value | undefined;
}

const USUAL_MOST_PICTURES = 8;

/** Returns the "16:9" of "16:9-2K". */
export const shapeOf = (ratio = ""): string => ratio.split("-")[0]!;

/** `forPost` includes retired models, to make a post's picture or video again. */
export async function loadModels(
  kind: WorkKind,
  { forPost = false } = {},
): Promise<readonly GenerationModel[]> {
  // Hides the global `fetch` inside this function.
  const fetch = forPost ? getLimitConfigAll : getLimitConfig;
  const records = await fetch(ModelType[kind]);
  // readModel returns undefined for a record it can't use. The empty array in its place makes
  // flatMap drop that record, so the other models still load.
  const models = records.flatMap((record) => readModel(record, kind) ?? []);
  const ratios = models.find((model) => model.ratios.all.length > 0)?.ratios;
  if (kind === "video" || !ratios) return models;
  // The borrowed ratios bring their default along. Models with ratios of their own stay as they
  // are.
  return models.map((model) => (model.ratios.all.length > 0 ? model : { ...model, ratios }));
}

export function readModel(record: RecordReader, kind: WorkKind): GenerationModel | undefined {
  const id = record.filledText("id");
  const detail = record.inner("config_detail");
  const items = readList(detail.value("config"), (item) => item);
  // The id and the configuration are the only parts that a model can't do without. The other
  // fields below have a fallback or may be empty.
  if (!id || !record.value("config_detail")) return undefined;

  // If several items share an id, the last one counts.
  const named = (name: string) => items.findLast((item) => item.text("id") === name);
  const mediaOf = (name: string) => readMedia(named(name), kind);
  const references = mediaOf("reference_image");
  const ratios = readChoices(named("image_ratio") ?? named("ratio"), readText);
  // Compares only the shape, so "9:16-2K" is found as well as "9:16". For images this ratio
  // replaces the server's default; videos keep theirs.
  const upright = ratios.all.find(({ value }) => shapeOf(value) === "9:16")?.value;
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
    ratios: kind === "image" ? { ...ratios, usual: upright ?? ratios.usual } : ratios,
    resolutions: readChoices(named("resolution"), readText),
    durations: readChoices(named("duration"), readSeconds),
    width: named("width")?.optionalInteger("value"),
    height: named("height")?.optionalInteger("value"),
    mostPictures: mostPictures > 0 ? mostPictures : USUAL_MOST_PICTURES,
    scenes: named("effect_scene")?.list("value", readScene) ?? [],
  };
}

/**
 * Reads the switches as a map from type to value, in which the last of equal types counts. With
 * isCanUse 1, isRequired 0 and referenceImageMaxCount 4, the result is "optional" and 4. Without
 * isCanUse, an image model's item counts as on and a video model's as off.
 */
function readMedia(item: RecordReader | undefined, kind: WorkKind): { need: Need; most: number } {
  const switches = new Map(
    item?.list("value", (each) => [each.text("type"), each.optionalInteger("value")] as const),
  );
  // Models of pictures may lack this switch.
  const isOn = switches.get("isCanUse") ?? Number(kind === "image");
  if (!item || isOn !== 1) return { need: "none", most: 0 };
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
    // A number is taken as seconds, so a choice of 5 without a label is shown as "5s".
    const label = choice.filledText("label") ?? (typeof value === "number" ? `${value}s` : value);
    // Some servers name the size only in the label, such as "2048x2048".
    const [, width, height] = /(\d{3,})\D+(\d{3,})/.exec(label) ?? [];
    // The server's own width and height go first, each by itself, and the label fills in what is
    // missing. Only numbers of three or more digits count there: "2048x2048" gives 2048 and 2048,
    // while "16:9" gives no size.
    return {
      value,
      label,
      width: choice.optionalInteger("width") ?? (width ? Number(width) : undefined),
      height: choice.optionalInteger("height") ?? (height ? Number(height) : undefined),
    };
  });
  // Keeps the first of equal values, so that a value stands for one choice: 10, 5, 10 becomes 5,
  // 10.
  const choices = (all ?? [])
    .filter(({ value }, index, list) => list.findIndex((each) => each.value === value) === index)
    // Sorts numbers by size. Texts such as "720p" keep the server's order.
    .toSorted((one, other) => Number(one.value) - Number(other.value) || 0);
  // Compares as text, because the default is read as text while a duration is a number: "5" finds
  // 5. A default that isn't among the choices gives way to the first one after sorting.
  const usual = choices.find(({ value }) => String(value) === item?.text("defaultValue"));
  return { all: choices, usual: (usual ?? choices[0])?.value };
}

const readText = (choice: RecordReader) => choice.filledText("value");
const readSeconds = (choice: RecordReader) => choice.optionalInteger("value");

/**
 * A scene needs a name, a value and a resolution that aren't empty; without one of them this
 * throws.
 */
function readScene(scene: RecordReader): EffectSceneItem {
  const [name, value, resolution] = ["name", "value", "resolution"].map((key) =>
    scene.filledText(key),
  );
  if (!name || !value || !resolution) throw new TypeError("Not a scene");
  return { name, value, resolution, duration: scene.integer("duration") };
}
