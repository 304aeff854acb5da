import type { Work } from "../generation/Assets";
import type { Backend } from "../Backend";
import { sizeOfRatio } from "../media/sizeOfRatio";
import { SAMPLE_PEOPLE } from "./people";

const DAY_MS = 24 * 60 * 60_000;

/** The oldest first. */
const WORKS = [
  { type: "image", prompt: "海边小城的清晨，淡彩", ratio: "3:4", count: 2, daysAgo: 6 },
  { type: "video", prompt: "灯塔下的港口，帆船归来", ratio: "16:9", count: 1, daysAgo: 4 },
  { type: "image", prompt: "女主角人像，短发，微笑", ratio: "1:1", count: 1, daysAgo: 2 },
  { type: "video", prompt: "两个人在山坡上放天灯", ratio: "9:16", count: 1, daysAgo: 1 },
] as const;

export function addSampleAssets({ assets, clock }: Backend): void {
  for (const [index, { ratio, daysAgo, ...chosen }] of WORKS.entries()) {
    const work: Work = { ...chosen, ...sizeOfRatio(ratio), params: { ratio } };
    assets.make(SAMPLE_PEOPLE[0].id, `sample-${index + 1}`, work, clock() - daysAgo * DAY_MS);
  }
}
