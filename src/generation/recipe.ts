import { findText } from "../api/findDeep";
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

const TASK_PARAMS = ["task_param", "task_params"];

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

/** Adds a prompt to a recipe that has neither one nor an effect, which needs none. */
export function withPrompt(recipe: Recipe, prompt: string): Recipe {
  const { prompt: own, scene } = readRecipe(recipe).settings;
  return own || scene ? recipe : { ...recipe, prompt };
}

export const plainPrompt = (prompt: string): string =>
  prompt.replace(new RegExp(`^(${Object.values(PROMPT_BEGINNINGS).join("|")})`), "");

/** Some servers put values into a further record or text, `task_param`. They stand in for missing ones. */
export function readRecipe(recipe: Recipe): ReadRecipe {
  const own = new RecordReader(recipe);
  const inner = parseTaskParam(own.value(...TASK_PARAMS) ?? findText(recipe, ...TASK_PARAMS));
  const setting = (usual: string, ...others: string[]) =>
    own.filledText(usual) ?? findText(inner, usual, ...others) ?? own.filledText(...others);
  const within = (...names: string[]) => findText(recipe, ...names) ?? findText(inner, ...names);
  const found = new RecordReader({
    ratio:
      setting("ratio", "aspect_ratio", "size", "video_ratio") ??
      `${setting("width")}:${setting("height")}`,
    width: setting("width"),
    // A duration may come as "10s".
    duration: setting("duration", "video_duration")?.replaceAll(/s/gi, ""),
    count: setting("num_outputs", "image_num", "task_num", "n"),
    watermark: setting("watermark"),
  });
  return {
    model: setting("model", "model_name"),
    settings: {
      prompt: plainPrompt(within("prompt", "style_description", "description") ?? ""),
      ratio: plainRatio(found.text("ratio")),
      width: found.optionalInteger("width"),
      resolution: setting("resolution", "video_resolution"),
      duration: found.optionalInteger("duration"),
      count: found.optionalInteger("count") ?? 1,
      scene: setting("effect_scene"),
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
