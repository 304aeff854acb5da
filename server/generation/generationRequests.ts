/*
 * Reads the fields of a request for pictures or videos and turns them into a `Work` or into its
 * price. Both read the model and the amounts from the same fields, but the checks are divided: the
 * price functions hold amounts, lengths and resolutions against the model, while the work
 * functions check the material that comes along. An order therefore needs both. `params` keeps the
 * request under its own field names, next to the values the workshop uses.
 */
import type { Work } from "./Assets";
import type { Fields } from "../Fields";
import {
  findModel,
  IMAGE_MODELS,
  imagePrice,
  VIDEO_MODELS,
  type VideoModel,
  videoPrice,
} from "./generationModels";
import { sizeOfRatio } from "../media/sizeOfRatio";
import { Refusal } from "../Refusal";

const PROMPT = 5000;
const NAME = 100;
const LINK = 2000;
const LINKS = { count: 10, length: LINK };
const PICTURES = { min: 1, max: 8 };
/**
 * Wide bounds for all models; `videoPrice` narrows them to the lengths that the chosen model
 * offers.
 */
const SECONDS = { min: 1, max: 60 };
/** 0 stands for `DEFAULT_SIDE`. */
const SIDE = { min: 0, max: 4096 };
const DEFAULT_SIDE = 2048;

/**
 * Needs just the model and the number of pictures, so a price can be asked before there is a
 * prompt.
 */
export function readImagePrice(body: Fields): number {
  const model = findModel(IMAGE_MODELS, body.text("model", NAME));
  return imagePrice(model, body.integer("task_num", PICTURES));
}

export function readVideoPrice(body: Fields): number {
  const model = findModel(VIDEO_MODELS, body.text("model", NAME));
  return videoPrice(model, body.integer("duration", SECONDS), body.text("resolution", NAME));
}

export function readImageWork(body: Fields): Work {
  const model = findModel(IMAGE_MODELS, body.text("model", NAME));
  const references = body.texts("image_url", LINKS);
  // A model without `references` allows 0, so a single picture is enough for a refusal.
  const most = model.references?.most ?? 0;
  if (references.length > most)
    throw new Refusal(400, most ? `该模型最多参考${most}张图片` : "该模型不支持参考图片");

  // A side of 0 isn't passed on: `||` turns it into 2048, in `params` as well as in the work.
  const params = {
    model: model.nameId,
    width: body.integer("width", SIDE) || DEFAULT_SIDE,
    height: body.integer("height", SIDE) || DEFAULT_SIDE,
    task_num: body.integer("task_num", PICTURES),
    watermark: body.flag("watermark", true),
    image_url: references,
  };
  const { width, height, task_num: count } = params;
  const prompt = body.text("prompt", PROMPT);
  const sources = references.map((url) => ({ url }));
  const { manner } = model;
  return {
    type: "image",
    prompt,
    width,
    height,
    count,
    model: model.name,
    params,
    form: "/create/image-gen",
    sources,
    manner,
  };
}

export function readVideoWork(body: Fields): Work {
  const model = findModel(VIDEO_MODELS, body.text("model", NAME));
  const scene = readScene(model, body);
  // An effect brings words of its own, so the prompt may be left out there and becomes an empty
  // text.
  const prompt = scene ? (body.optionalText("prompt", PROMPT) ?? "") : body.text("prompt", PROMPT);
  const frames = body.inner("image_url");
  const params = {
    model: model.nameId,
    duration: body.integer("duration", SECONDS),
    resolution: body.text("resolution", NAME),
    // Other models take the shape of the first frame, whatever ratio comes along.
    ratio: model.ratios.length > 0 ? (body.optionalText("ratio", NAME) ?? "") : "",
    effect_scene: scene,
    watermark: body.flag("watermark", true),
    audio_url: body.optionalText("audio_url", LINK),
    image_url: {
      first_frame: frames.optionalText("first_frame", LINK),
      last_frame: frames.optionalText("last_frame", LINK),
      reference_image: frames.texts("reference_image", LINKS),
    },
  };
  checkMedia(model, params);
  const { first_frame: first, last_frame: last, reference_image } = params.image_url;
  return {
    type: "video",
    prompt,
    // With 0 × 0, the video takes the shape of its first frame.
    ...(params.ratio || !first ? sizeOfRatio(params.ratio) : { width: 0, height: 0 }),
    count: 1,
    model: model.name,
    params,
    form: "/create/video-gen",
    resolution: params.resolution,
    seconds: params.duration,
    frames: { first, last, voice: params.audio_url },
    sources: reference_image.map((url) => ({ url })),
    effect: scene,
  };
}

/**
 * A model without scenes ignores the field, while one with scenes requires the `value` of one of
 * them.
 */
function readScene({ scenes }: VideoModel, body: Fields): string | undefined {
  if (!scenes) return undefined;
  const name = body.text("effect_scene", NAME);
  if (!scenes.some(({ value }) => value === name)) throw new Refusal(400, "请选择参考模板");
  return name;
}

interface Media {
  audio_url?: string | undefined;
  image_url: {
    first_frame?: string | undefined;
    last_frame?: string | undefined;
    reference_image: string[];
  };
}

/**
 * Names the first missing piece in the order of the list. One reference picture is enough to meet
 * the need, as only the first entry is looked at.
 */
function checkMedia(model: VideoModel, { audio_url, image_url }: Media): void {
  const media = [
    { need: model.references?.need, given: image_url.reference_image[0], name: "参考图片" },
    { need: model.firstFrame, given: image_url.first_frame, name: "首帧图片" },
    { need: model.lastFrame, given: image_url.last_frame, name: "尾帧图片" },
    { need: model.audio, given: audio_url, name: "音频" },
  ];
  const missing = media.find(({ need, given }) => need === "required" && !given);
  if (missing) throw new Refusal(400, `请上传${missing.name}`);
}
