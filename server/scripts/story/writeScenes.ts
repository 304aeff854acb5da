import { randomUUID } from "node:crypto";
import type { Dialogue, Draft, Scene } from "../Project";
import { type Line, PLOT, type PlotScene } from "./plot";
import { teller } from "./teller";
import { worldOf } from "./worlds";

export interface Chapter {
  readonly genre: string;
  readonly overview: string;
  /** In the order of their parts. */
  readonly cast: readonly { readonly id: string; readonly name: string }[];
  readonly title: string;
  readonly description: string;
  /** Those of all episodes: the next one that the plot knows is where this one ends. */
  readonly titles: readonly string[];
}

/** Writes the scenes of one episode, with their lines. */
export function writeScenes(chapter: Chapter): Draft<Scene>[] {
  const { genre, overview, cast } = chapter;
  const world = worldOf(genre);
  const tell = teller(world, cast, overview.split("。")[0]!);
  const letters = ["A", "B", "C", "D"];

  const dialogue = ([speaker, emotion, words, action = ""]: Line): Dialogue => ({
    id: randomUUID(),
    character_id: cast[letters.indexOf(speaker)]?.id ?? "",
    character_name: letters.includes(speaker) ? tell(`{${speaker}}`) : speaker,
    content: tell(words),
    emotion,
    action: tell(action),
  });

  return scenesOf(chapter).map((scene, index) => ({
    scene_number: index + 1,
    location: world.places[scene.place],
    time_of_day: scene.time,
    description: tell(scene.description),
    stage_direction: tell(scene.direction),
    dialogues: scene.lines.map(dialogue),
  }));
}

function scenesOf({ title, description, titles }: Chapter): readonly PlotScene[] {
  const start = placeOf(title);
  if (start < 0) return interlude(title, description || title);
  const laterStarts = titles.map(placeOf).filter((place) => place > start);
  return PLOT.slice(start, Math.min(...laterStarts, PLOT.length));
}

/** For episodes that the person thought up: what happens in them is theirs. */
function interlude(title: string, description: string): PlotScene[] {
  return [
    {
      title,
      gist: description,
      place: 1,
      time: "午后",
      description,
      direction: "三个人的脑袋从画面下方依次探出来。",
      lines: [
        ["D", "警觉", "你这个表情，又有事要办？"],
        ["A", "神秘", `今天的事，叫“${title}”。`],
        ["B", "淡定", "名字都取好了，看来是推不掉了。", "放下杯子"],
        ["D", "认命", "先说好，跑腿可以，饭得管饱。"],
      ],
    },
    {
      title,
      gist: description,
      place: 3,
      time: "傍晚",
      description: "忙了整整一天，三个人并排坐下，谁也不想先开口。",
      direction: "背影与晚霞，镜头慢慢拉远。",
      lines: [
        ["D", "疲惫", "今天，算赢了吗？", "瘫坐在地上"],
        ["A", "想了想", "没输。"],
        ["B", "微笑", "没输就是赢。", "递过水来"],
        ["D", "期待", "那赢了的人，有饭吃吗？"],
      ],
    },
  ];
}

const placeOf = (title: string) => PLOT.findIndex((scene) => scene.title === title);
