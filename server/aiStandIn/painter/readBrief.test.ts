/*
 * Checks the word tables of `readBrief` against short Chinese prompts, including ones whose words
 * compete for a place or a number of people.
 */
import { expect, it } from "vitest";
import { Dice } from "../../media/Dice";
import { readBrief } from "./readBrief";

// Some rows guard exceptions: 雨衣 must not bring rain, and 三个月 must not count as three people.
it.each([
  ["海边灯塔，日落，帆船归来", { place: "sea", hour: "dusk", figures: ["lighthouse", "sailBoat"] }],
  ["竹林里的熊猫", { place: "bamboo", figures: ["panda"] }],
  ["穿黄雨衣的女孩，雪夜的街道", { place: "street", weather: "snow", figures: ["person"] }],
  ["水墨，江南水乡，一叶扁舟", { place: "canal", style: "ink", figures: ["riverBoat"] }],
  ["空镜，城市夜色，没有人物的安静画面", { place: "street", hour: "night", figures: [] }],
  ["穿越星河，宇宙，女孩写真", { place: "space", hour: "night", figures: ["person"] }],
  ["情侣在湖边", { place: "lake", figures: ["person", "person"] }],
  ["中景，旧钟楼，黄昏，叹气", { place: "street", hour: "dusk" }],
  ["近景，派出所档案室，深夜", { place: "room", hour: "night" }],
  ["咖啡馆里的女孩和她的书店", { place: "room", figures: ["teapot", "person"] }],
  ["雪山下一家人吃火锅", { place: "lake", figures: ["noodles", "person", "person", "person"] }],
  ["海边喝咖啡的女孩", { place: "sea", figures: ["teapot", "person"] }],
  ["三个月后，男孩和妈妈吃蛋糕", { place: "room", figures: ["cake", "person", "person"] }],
  ["热腾腾的火锅", { place: "backdrop", figures: ["noodles"] }],
  ["樱花如雪，树下的女孩", { place: "meadow", season: "blossom", figures: ["person"] }],
])("reads the place, time and figures in %s", (words, brief) => {
  // `toMatchObject` ignores fields that a row leaves out, such as those rolled with the dice, but
  // `figures` must match in length and order.
  expect(readBrief(words, new Dice("any"))).toMatchObject(brief);
});
