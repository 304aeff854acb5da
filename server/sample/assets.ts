/*
 * Gives the sample people a history of generated pictures and films. A fixed list describes what
 * was asked for and how long ago; addSampleAssets deals its entries out to the people, filesOf
 * turns an entry into files with URLs, and the asset store receives those files with their common
 * origin. Times count back from the backend's clock, so the history looks equally recent whenever
 * it is added.
 */
import type { Backend } from "../Backend";
import { sizeOfRatio } from "../media/sizeOfRatio";
import { SAMPLE_PEOPLE } from "./people";
import { filmCoverUrl, filmUrl, pictureUrl } from "./resources";

const DAY_MS = 24 * 60 * 60_000;

interface SampleAsset {
  /**
   * May be a fraction: 0.1 is 2.4 hours ago. The task id is built from it as well, so two entries
   * with the same value would share a task.
   */
  readonly daysAgo: number;
  readonly prompt: string;
  readonly ratio: "1:1" | "3:4" | "9:16";
  readonly pictures?: readonly string[];
  /**
   * Takes precedence over pictures: with a film set, filesOf ignores them.
   */
  readonly film?: string;
  readonly seconds?: number;
}

const ASSETS: readonly SampleAsset[] = [
  {
    daysAgo: 0.1,
    prompt: "粉色的天空，慢慢飘过的庞然大物，绘本质感",
    ratio: "3:4",
    pictures: ["whale", "balloons"],
  },
  {
    daysAgo: 0.12,
    prompt: "蓝鲸慢慢游过云海，镜头跟随，晨光",
    ratio: "3:4",
    film: "whale",
    seconds: 8,
  },
  {
    daysAgo: 0.2,
    prompt: "悬疑短剧海报，一座孤零零的房子，留出标题位置",
    ratio: "3:4",
    pictures: ["script-lighthouse", "script-third-rule", "sea-dusk"],
  },
  {
    daysAgo: 1.1,
    prompt: "雨天的短剧海报，留出标题位置",
    ratio: "3:4",
    pictures: ["script-bus", "article-rain"],
  },
  {
    daysAgo: 1.2,
    prompt: "末班公交驶过雨夜街口，雨刷，倒影",
    ratio: "9:16",
    film: "bus",
    seconds: 8,
  },
  {
    daysAgo: 1.4,
    prompt: "毛茸茸的小动物，柔光，三维动画风格",
    ratio: "1:1",
    pictures: ["two-cats", "dog"],
  },
  { daysAgo: 1.5, prompt: "两只猫同时转头，镜头不动", ratio: "1:1", film: "two-cats", seconds: 6 },
  {
    daysAgo: 2.3,
    prompt: "江南的午后，白墙黛瓦，安静的光",
    ratio: "3:4",
    pictures: ["script-teahouse", "moon-gate", "canal-day"],
  },
  {
    daysAgo: 2.4,
    prompt: "茶水注入白瓷杯，热气升起，微距",
    ratio: "3:4",
    film: "tea-pour",
    seconds: 6,
  },
  {
    daysAgo: 3.2,
    prompt: "一个人和很多灯，短剧剧照",
    ratio: "9:16",
    pictures: ["neon-still", "stage-still", "ferris-still"],
  },
  {
    daysAgo: 3.3,
    prompt: "夜晚霓虹小巷，细雪，缓慢前行",
    ratio: "9:16",
    film: "neon-walk",
    seconds: 7,
  },
  {
    daysAgo: 4.2,
    prompt: "山野里的一年四季，绘本质感",
    ratio: "3:4",
    pictures: ["terraces", "tea-hills", "mountains", "rape-flower"],
  },
  {
    daysAgo: 6.1,
    prompt: "等距视角，街角小店，条纹雨棚，夜晚暖光，玩具质感",
    ratio: "3:4",
    pictures: ["shop-noodle", "night-stall", "bookshop"],
  },
  {
    daysAgo: 6.2,
    prompt: "水乡夜晚，石桥，天灯升上星空",
    ratio: "3:4",
    film: "lanterns",
    seconds: 8,
  },
  {
    daysAgo: 9.4,
    prompt: "热腾腾的一顿，木桌，侧光",
    ratio: "1:1",
    pictures: ["noodles", "coffee", "mooncake", "tangyuan"],
  },
  {
    daysAgo: 12.3,
    prompt: "春天到秋天的散步路线，柔和色彩",
    ratio: "3:4",
    pictures: ["tulips", "ginkgo", "white-stairs"],
  },
  {
    daysAgo: 12.4,
    prompt: "红色小火车行驶在云海上，日出",
    ratio: "3:4",
    film: "train-dawn",
    seconds: 7,
  },
  {
    daysAgo: 20.2,
    prompt: "国风小景，留白",
    ratio: "3:4",
    pictures: ["snow-pavilion", "bamboo", "persimmon"],
  },
  {
    daysAgo: 20.3,
    prompt: "月光下的海，波光，帆船归来",
    ratio: "9:16",
    film: "moon-sea",
    seconds: 8,
  },
];

/** The first sample person has made all of these assets, and each of the others some. */
export function addSampleAssets({ assets, clock }: Backend): void {
  for (const [index, { id: accountId }] of SAMPLE_PEOPLE.entries()) {
    // The first person gets all 19 entries. The second, at index 1, gets places 0, 5, 10 and 15,
    // the sixth places 4, 9 and 14. A remainder of 5 never occurs, so a seventh person would get
    // nothing.
    const made = ASSETS.filter((_, place) => index === 0 || place % 5 === index - 1);
    // The list runs from newest to oldest, so it is reversed to add the oldest first, as if the
    // assets had been made in turn. What is left in look is pictures or film, just what filesOf
    // takes.
    for (const { daysAgo, prompt, ratio, seconds, ...look } of made.toReversed()) {
      const createdAt = clock() - daysAgo * DAY_MS;
      const origin = {
        accountId,
        taskId: `sample-${daysAgo}`,
        prompt,
        params: { ratio },
        model: "",
        createdAt,
      };
      // Width and height follow from the ratio alone, the same for every file of an entry. For
      // pictures, seconds stays undefined.
      const files = filesOf(look).map((file) => ({ ...file, ...sizeOfRatio(ratio), seconds }));
      assets.add(files, origin);
    }
  }
}

/**
 * Returns one file for a film, one per name for pictures, and an empty list if an entry has
 * neither.
 */
function filesOf({ pictures = [], film }: Pick<SampleAsset, "pictures" | "film">) {
  if (film)
    return [{ type: "video" as const, url: filmUrl(film), thumbnailUrl: filmCoverUrl(film) }];
  // A picture serves as its own thumbnail, while a film needs a separate cover image.
  return pictures
    .map(pictureUrl)
    .map((url) => ({ type: "image" as const, url, thumbnailUrl: url }));
}
