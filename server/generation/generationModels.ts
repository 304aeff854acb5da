/*
 * Lists the models on offer with their limits, and works out what an order costs in points. A
 * request names a model, `findModel` looks it up in one of the two lists, and `imagePrice` or
 * `videoPrice` turns down amounts outside the model's limits before giving the price. Which
 * references, frames and sound a model takes is only stored here, and checked where requests are
 * read.
 */
import type { StyleName } from "../aiStandIn/painter/styles";
import { Refusal } from "../Refusal";

/**
 * With "required", `checkMedia` turns down a video request that lacks the material.
 */
type Need = "optional" | "required";

interface Model {
  readonly id: string;
  readonly nameId: string;
  readonly name: string;
  readonly detail: string;
  /** Whether the model is offered only to remake posts. */
  readonly isRetired?: boolean;
  readonly references?: { readonly need: Need; readonly most: number };
}

export interface ImageModel extends Model {
  /** The price in points. */
  readonly pricePerImage: number;
  /**
   * `PICTURES` caps `task_num` at 8, so a higher number here has no effect unless that range grows
   * too.
   */
  readonly mostImages: number;
  /** The model's own style, for prompts that ask for none. */
  readonly manner?: StyleName;
}

export interface VideoModel extends Model {
  /** The price in points at 480p. Higher resolutions cost more. */
  readonly pricePerSecond: number;
  readonly seconds: readonly number[];
  readonly resolutions: readonly string[];
  /**
   * Empty for models that take the shape of the first frame; `readVideoWork` then ignores a ratio.
   */
  readonly ratios: readonly string[];
  readonly firstFrame?: Need;
  readonly lastFrame?: Need;
  readonly audio?: Need;
  readonly scenes?: readonly EffectScene[];
}

interface EffectScene {
  readonly name: string;
  /**
   * Also the key into the workshop's `EFFECTS`, so a new scene needs an entry there.
   */
  readonly value: string;
  readonly resolution: string;
  readonly duration: number;
}

export const IMAGE_MODELS: readonly ImageModel[] = [
  {
    id: "201",
    nameId: "moying-image-2",
    name: "墨影 2.0",
    detail: "画面细腻，可参考多张图片",
    references: { need: "optional", most: 4 },
    pricePerImage: 4,
    mostImages: 4,
  },
  {
    id: "202",
    nameId: "qingcao-image",
    name: "轻草",
    detail: "只凭文字，出图快",
    manner: "anime",
    pricePerImage: 2,
    mostImages: 8,
  },
  {
    id: "203",
    nameId: "moying-image-1",
    name: "墨影 1.0",
    detail: "早期版本",
    manner: "film",
    isRetired: true,
    references: { need: "optional", most: 1 },
    pricePerImage: 2,
    mostImages: 4,
  },
];

const RATIOS = ["9:16", "16:9", "1:1", "3:4", "4:3"];

export const VIDEO_MODELS: readonly VideoModel[] = [
  {
    id: "101",
    nameId: "liuguang-video-2",
    name: "流光 2.0",
    detail: "镜头流畅，支持首尾帧",
    firstFrame: "optional",
    lastFrame: "optional",
    pricePerSecond: 1,
    seconds: [5, 10],
    resolutions: ["480p", "720p", "1080p"],
    ratios: RATIOS,
  },
  {
    id: "102",
    nameId: "liuguang-reference",
    name: "流光·参考",
    detail: "让参考图里的人物动起来",
    references: { need: "required", most: 4 },
    pricePerSecond: 2,
    seconds: [5],
    resolutions: ["720p"],
    ratios: RATIOS,
  },
  {
    id: "103",
    nameId: "huisheng-lipsync",
    name: "回声",
    detail: "一张照片加一段声音，开口说话",
    firstFrame: "required",
    audio: "required",
    pricePerSecond: 2,
    seconds: [5, 10],
    resolutions: ["480p", "720p"],
    ratios: [],
  },
  {
    id: "104",
    nameId: "qimeng-effects",
    name: "奇梦特效",
    detail: "选一个特效，放一张照片",
    firstFrame: "required",
    pricePerSecond: 2,
    seconds: [],
    resolutions: [],
    ratios: [],
    scenes: [
      { name: "纸灯升空", value: "lanterns", resolution: "720p", duration: 5 },
      { name: "穿越星河", value: "galaxy", resolution: "720p", duration: 5 },
      { name: "水墨晕开", value: "ink", resolution: "1080p", duration: 5 },
    ],
  },
];

const RESOLUTION_FACTORS: Readonly<Record<string, number>> = { "480p": 1, "720p": 2, "1080p": 4 };

/**
 * Accepts the `id` as well as the `nameId`. Retired models are found too, since remaking a post
 * needs them.
 */
export function findModel<T extends Model>(models: readonly T[], name: string): T {
  const model = models.find(({ id, nameId }) => name === nameId || name === id);
  if (!model) throw new Refusal(400, "该模型已下线，请重新选择");
  return model;
}

/**
 * Three pictures of model 201 cost 3 × 4 = 12 points.
 */
export function imagePrice({ pricePerImage, mostImages }: ImageModel, count: number): number {
  if (count > mostImages) throw new Refusal(400, `该模型一次最多生成${mostImages}张`);
  return pricePerImage * count;
}

export function videoPrice(model: VideoModel, seconds: number, resolution: string): number {
  // Length and resolution must belong to the same scene. Model 104 has no plain `seconds` or
  // `resolutions`, so its scenes alone decide.
  const offers =
    (model.seconds.includes(seconds) && model.resolutions.includes(resolution)) ||
    model.scenes?.some((scene) => scene.duration === seconds && scene.resolution === resolution);
  if (!offers) throw new Refusal(400, "该模型不支持所选的时长或清晰度");
  // Ten seconds of model 101 at 1080p cost 1 × 10 × 4 = 40 points.
  return model.pricePerSecond * seconds * (RESOLUTION_FACTORS[resolution] ?? 1);
}
