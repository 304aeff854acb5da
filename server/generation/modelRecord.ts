/*
 * Turns the description of an image or video model into a record whose config_detail lists the
 * settings the model offers. modelRecord builds the entry for reference images itself and takes
 * the others from imageItems or videoItems. A setting that the model lacks comes back as a falsy
 * value, which modelRecord filters out at the end.
 */
import type { ImageModel, VideoModel } from "./generationModels";

/**
 * The order matters, as imageItems takes the first entry for the default.
 */
const IMAGE_SIZES = [
  { value: "9:16-2K", width: 1440, height: 2560 },
  { value: "16:9-2K", width: 2560, height: 1440 },
  { value: "1:1-2K", width: 2048, height: 2048 },
  { value: "3:4-2K", width: 1728, height: 2304 },
  { value: "4:3-2K", width: 2304, height: 1728 },
  { value: "1:1-4K", width: 4096, height: 4096 },
];

/**
 * The mere presence of mostImages marks an image model, so a video model mustn't have that
 * property, not even as undefined.
 */
export function modelRecord(model: ImageModel | VideoModel) {
  const { id, nameId, name, detail, references } = model;
  const config = [
    references && {
      id: "reference_image",
      value: [
        ...switches(references.need),
        { type: "referenceImageMaxCount", value: references.most },
      ],
    },
    ...("mostImages" in model ? imageItems(model) : videoItems(model)),
  ];
  const icon = `/media/art/model-${id}.svg?w=96&h=96`;
  return {
    id,
    nameId,
    name,
    config_detail: { name_detail: detail, icon, config: config.filter(Boolean) },
  };
}

function imageItems({ mostImages }: ImageModel) {
  // "9:16-2K" gets the label "9:16". The labels of "1:1-2K" and "1:1-4K" are equal, so only value
  // tells these two apart.
  const sizes = IMAGE_SIZES.map((size) => ({ ...size, label: size.value.split("-")[0] }));
  return [
    { id: "image_ratio", limit: sizes, defaultValue: sizes[0]?.value },
    { id: "task_num", value: mostImages },
  ];
}

function videoItems(model: VideoModel) {
  const { firstFrame, lastFrame, audio, seconds, resolutions, ratios, scenes } = model;
  return [
    firstFrame && { id: "first_frame", value: switches(firstFrame) },
    lastFrame && { id: "last_frame", value: switches(lastFrame) },
    audio && { id: "audio_url", value: switches(audio) },
    choices("duration", seconds, (value) => `${value}秒`),
    choices("resolution", resolutions, (value) => value.toUpperCase()),
    choices("ratio", ratios, (value) => value),
    scenes && { id: "effect_scene", type: "superForEach", value: scenes },
  ];
}

function switches(need: "optional" | "required") {
  return [
    { type: "isCanUse", value: 1 },
    { type: "isRequired", value: need === "required" ? 1 : 0 },
  ];
}

/**
 * Seconds of [5, 10] give the labels "5秒" and "10秒" and the default 5. An empty list gives
 * undefined, so the setting is left out.
 */
function choices<T>(id: string, values: readonly T[], label: (value: T) => string) {
  if (values.length === 0) return undefined;
  const limit = values.map((value) => ({ value, label: label(value) }));
  return { id, limit, defaultValue: values[0] };
}
