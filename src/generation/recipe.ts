import { findDeep } from "../api/findDeep";
import { parseTaskParam } from "../api/taskParams";
import { RecordReader } from "../kernel/RecordReader";
import type { GenerationJob, RunMedia, RunSettings } from "./GenerationJob";

/** What a work was made with, as it stands in posts and beside assets. */
export type Recipe = Readonly<Record<string, unknown>>;

interface ReadRecipe {
  readonly model: string | undefined;
  readonly settings: Partial<RunSettings>;
  readonly media: RunMedia;
}

/** How one-page forms tell the model what the person's words mean. */
export const PROMPT_BEGINNINGS = {
  restyle: "转换图片风格为：",
  scene: "生成场景图片，风格：",
  joint: "合拍照片，左右两张图合成：",
} as const;

/** All that others need to make the same. No picture of the person's is in it. */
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

/** What goes out with a post. Nothing that was uploaded for the run is in it. */
export function sharedRecipe(recipe: Recipe): Recipe {
  const { model, settings } = readRecipe(recipe);
  const { count: num_outputs, scene: effect_scene, ...rest } = settings;
  return { model, ...rest, num_outputs, effect_scene };
}

/** What the person wrote, without the words that a one-page form puts before it. */
export const plainPrompt = (prompt: string): string =>
  prompt.replace(new RegExp(`^(${Object.values(PROMPT_BEGINNINGS).join("|")})`), "");

/** Reads the many forms that recipes came in. Values further inside stand in for those that are missing. */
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
    // "10s" is a duration too.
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

/** Pictures that the work refers to: texts and lists under the names that stand for one. */
function addressesIn(value: unknown, isPicture = false): readonly string[] {
  if (typeof value === "string") return isPicture && value.startsWith("http") ? [value] : [];
  if (typeof value !== "object" || value === null) return [];
  const found = Object.entries(value).flatMap(([key, inner]) => {
    const isInList = Array.isArray(value) && isPicture;
    return addressesIn(inner, isInList || IMAGE_KEYS.has(key.toLowerCase()));
  });
  return [...new Set(found)];
}

/** Objects and lists are no single value. */
function asText(value: unknown): string | undefined {
  return typeof value === "object" ? undefined : String(value);
}

/** Sizes such as "2048x2048" are ratios, too. */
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
