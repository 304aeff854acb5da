import { findDeep } from "../api/findDeep";
import { parseTaskParam } from "../api/taskParams";
import { RecordReader } from "../kernel/RecordReader";
import type { GenerationJob, RunMedia, RunSettings } from "./GenerationJob";

/** The settings with which a work was made, as posts and assets store them. */
export type Recipe = Readonly<Record<string, unknown>>;

interface ReadRecipe {
  readonly model: string | undefined;
  readonly settings: Partial<RunSettings>;
  readonly media: RunMedia;
}

/** Words that some forms put before the person's prompt, to tell the model what to do with it. */
export const PROMPT_BEGINNINGS = {
  restyle: "转换图片风格为：",
  scene: "生成场景图片，风格：",
  joint: "合拍照片，左右两张图合成：",
} as const;

/** Leaves out the files that the run used. */
export function writeRecipe({ kind, run }: GenerationJob): Recipe {
  const shared = { model: run.model, prompt: run.prompt, watermark: run.watermark };
  if (kind === "image") {
    const { width, height, taskCount } = run;
    return {
      ...shared,
      aspect_ratio: shapeOf(width, height),
      width,
      height,
      num_outputs: taskCount,
    };
  }
  const { ratio, resolution, duration, effectScene } = run;
  return { ...shared, ratio, resolution, duration, effect_scene: effectScene };
}

/** Leaves out the files that the run used. */
export function sharedRecipe(recipe: Recipe): Recipe {
  const { model, settings } = readRecipe(recipe);
  const { count: num_outputs, scene: effect_scene, ...rest } = settings;
  return { model, ...rest, num_outputs, effect_scene };
}

export const plainPrompt = (prompt: string): string =>
  prompt.replace(new RegExp(`^(${Object.values(PROMPT_BEGINNINGS).join("|")})`), "");

/** The recipe's values may lie in nested objects. */
export function readRecipe(recipe: Recipe): ReadRecipe {
  const inner = parseTaskParam(findDeep(recipe, ["task_param", "task_params"], (value) => value));
  const within = (...names: string[]) =>
    findDeep(recipe, names, asText) ?? findDeep(inner, names, asText);
  const found = new RecordReader({
    model: within("model", "model_name"),
    prompt: within("prompt", "style_description", "description"),
    ratio: within("ratio", "aspect_ratio", "size") ?? `${within("width")}:${within("height")}`,
    width: within("width"),
    resolution: within("resolution"),
    // A duration may come as "10s".
    duration: within("duration")?.replaceAll(/s/gi, ""),
    count: within("num_outputs", "image_num", "task_num", "n"),
    scene: within("effect_scene"),
    watermark: within("watermark"),
  });
  return {
    model: found.filledText("model"),
    settings: {
      prompt: plainPrompt(found.text("prompt")),
      ratio: plainRatio(found.text("ratio")),
      width: found.optionalInteger("width"),
      resolution: found.filledText("resolution"),
      duration: found.optionalInteger("duration"),
      count: found.optionalInteger("count") ?? 1,
      scene: found.filledText("scene"),
      watermark: found.optionalFlag("watermark") ?? true,
    },
    media: {
      references: addressesIn([recipe, inner]),
      firstFrame: within("first_frame", "start_frame"),
      lastFrame: within("last_frame", "end_frame"),
      audio: within("audio_url", "audio"),
    },
  };
}

const IMAGE_KEYS = new Set(["image_url", "reference_image", "img_url"]);

function addressesIn(value: unknown, isPicture = false): readonly string[] {
  if (typeof value === "string") return isPicture && value.startsWith("http") ? [value] : [];
  if (typeof value !== "object" || value === null) return [];
  const found = Object.entries(value).flatMap(([key, inner]) => {
    const isInList = Array.isArray(value) && isPicture;
    return addressesIn(inner, isInList || IMAGE_KEYS.has(key.toLowerCase()));
  });
  return [...new Set(found)];
}

function asText(value: unknown): string | undefined {
  return typeof value === "object" ? undefined : String(value);
}

/** Reads a ratio, also from a size such as "2048x2048". */
function plainRatio(text: string): string | undefined {
  const [, width, height] = /^(\d+)\s*[:x]\s*(\d+)$/i.exec(text.trim()) ?? [];
  if (width && height) return shapeOf(Number(width), Number(height));
  return /\d/.test(text) ? text : undefined;
}

function shapeOf(width: number, height: number): string {
  const divisor = greatestDivisor(width, height);
  return `${width / divisor}:${height / divisor}`;
}

const greatestDivisor = (one: number, other: number): number =>
  other === 0 ? one || 1 : greatestDivisor(other, one % other);
