/*
 * Changes a script by plain rules, following a written instruction. The script that was sent is
 * first brought into a known shape, then either words are replaced throughout it or one scene is
 * added to one episode. Both ways return the same kind of script, which `rewriteScript` puts into
 * the field names of its answer.
 */
import { randomUUID } from "node:crypto";

/** A script as the app keeps it, as far as it matters here. */
interface AppScript {
  readonly title?: string;
  readonly characters: readonly { readonly name?: string }[];
  readonly episodes: readonly AppEpisode[];
}

/**
 * `readScript` makes sure of the list of scenes and that its members are objects. The other fields
 * are optional and taken as they were sent.
 */
interface AppEpisode {
  readonly id?: string;
  readonly episodeNumber?: number;
  readonly title?: string;
  readonly description?: string;
  readonly scenes: readonly object[];
}

const RENAMING =
  /(?:把|将)[“「《]?(.{2,20}?)[”」》]?(?:的名字)?(?:改名为|改名叫|改成|改为|换成|替换为)[“「《]?(.{1,20}?)[”」》]?(?:[，。！；\s]|$)/u;
/** Fields that hold no words. */
const FIXED = /(id|url|status)$/i;
/**
 * Reads digits only: "第3集" gives 3.
 */
const EPISODE = /第\s*(\d+)\s*集/;

/** What a new scene sounds like, by the words that ask for it. The last one is for all others. */
const MOODS: readonly { words: RegExp; time: string; direction: string; lines: string[][] }[] = [
  {
    words: /搞笑|幽默|轻松|好玩|喜剧/,
    time: "午后",
    direction: "节奏轻快，镜头在两张故作镇定的脸之间来回切换。",
    lines: [
      ["A", "一本正经", "我有一个计划，分三步。"],
      ["B", "配合", "第一步？"],
      ["A", "诚恳", "想出第二步和第三步。"],
      ["B", "沉默", "……走吧，我请你吃饭。"],
    ],
  },
  {
    words: /甜|浪漫|感情|爱情|心动/,
    time: "傍晚",
    direction: "晚霞落在两人之间，镜头停在快要碰到的指尖。",
    lines: [
      ["B", "随口", "你刚才是不是在看我？"],
      ["A", "嘴硬", "我在看你身后的晚霞。"],
      ["B", "微笑", "晚霞在你身后。"],
      ["A", "小声", "……那就算是吧。"],
    ],
  },
  {
    words: /紧张|刺激|悬念|悬疑|反转|冲突/,
    time: "深夜",
    direction: "手持镜头，呼吸声贴近，灯光忽明忽暗。",
    lines: [
      ["A", "压低声音", "别回头。"],
      ["B", "僵住", "有几个人？"],
      ["A", "凝重", "一个。"],
      ["A", "声音发抖", "长得和你一模一样。"],
    ],
  },
  {
    words: /感人|感动|温馨|温暖|催泪|煽情/,
    time: "清晨",
    direction: "长镜头，晨光一点点铺满画面。",
    lines: [
      ["A", "轻声", "你一直在这里等？"],
      ["B", "故作轻松", "没有，我也刚到。"],
      ["A", "看见冷掉的早饭", "那这碗粥，怎么都凉了？"],
      ["B", "笑", "因为给你留了一夜。"],
    ],
  },
  {
    words: /./,
    time: "午后",
    direction: "镜头跟随人物走入画面，停在两人的对视上。",
    lines: [
      ["A", "认真", "这件事，我想换一种做法。"],
      ["B", "好奇", "换成什么样？"],
      ["A", "坚定", "换成我们以后想起来，不会后悔的那一种。"],
    ],
  },
];

/** Changes names and words where that is what is asked for; otherwise adds a scene in that spirit. */
export function rewriteScript(sent: unknown, instructions: string) {
  const script = readScript(sent);
  // "把林夏改名为陈默" gives 林夏 and 陈默. Without a match both are undefined, and a scene is added instead.
  const [, from, to] = RENAMING.exec(instructions) ?? [];
  const asked = from && to ? replaceWords(script, from, to) : addScene(script, instructions);
  // After a replacement all episodes are returned, but after an added scene only the episode that
  // received it.
  return {
    title: asked.title,
    characters: asked.characters,
    episodes: asked.episodes.map(({ episodeNumber, id, title, description, scenes }) => ({
      episode_number: episodeNumber,
      id,
      title,
      summary: description,
      scenes,
    })),
  };
}

function readScript(sent: unknown): AppScript {
  // Wrapping the value in a list lets `recordsIn` check it too. Null or a text leaves the empty
  // default, and so a script without characters or episodes.
  const [script = {}] = recordsIn([sent]);
  return {
    ...script,
    characters: recordsIn(script.characters),
    episodes: recordsIn(script.episodes).map((episode) => ({
      ...episode,
      scenes: recordsIn(episode.scenes),
    })),
  };
}

function recordsIn(value: unknown): Record<string, unknown>[] {
  // The second condition keeps out null, whose `typeof` is also "object".
  return Array.isArray(value) ? value.filter((item) => typeof item === "object" && item) : [];
}

function replaceWords(script: AppScript, from: string, to: string): AppScript {
  // The reviver sees each value with its key at any depth, so names change in titles, descriptions
  // and dialogues alike, while keys that end in id, url or status keep their values. The new text
  // comes from a function because `replaceAll` would otherwise give signs such as `$&` in it a
  // special meaning.
  return JSON.parse(JSON.stringify(script), (key, value: unknown) =>
    typeof value === "string" && !FIXED.test(key) ? value.replaceAll(from, () => to) : value,
  );
}

function addScene(script: AppScript, instructions: string): AppScript {
  const { episodes, characters } = script;
  // Without a number in the instructions this is NaN, which equals nothing. The search then falls
  // to the last episode that has scenes, and then to the first episode.
  const number = Number(EPISODE.exec(instructions)?.[1]);
  const episode =
    episodes.find(({ episodeNumber }) => episodeNumber === number) ??
    episodes.findLast(({ scenes }) => scenes.length > 0) ??
    episodes[0];
  if (!episode) return { ...script, episodes: [] };

  const { scenes } = episode;
  // The first mood that fits wins, so their order matters. The fallback is for instructions that
  // even `/./` does not match, such as an empty text.
  const mood = MOODS.find(({ words }) => words.test(instructions)) ?? MOODS.at(-1)!;
  const names = { A: characters[0]?.name || "主角", B: characters[1]?.name || "搭档" };
  const scene = {
    // Not the form of a kept scene's id: the app will create this one when it saves.
    id: `new_${randomUUID().slice(0, 8)}`,
    scene_number: scenes.length + 1,
    location: "老地方",
    time_of_day: mood.time,
    description: `按你的想法新增的一场：${instructions}`,
    stage_direction: mood.direction,
    dialogues: mood.lines.map(([speaker, emotion, content]) => ({
      id: randomUUID(),
      character_name: names[speaker as keyof typeof names],
      emotion,
      content,
    })),
  };
  // The episode and its scenes are copied, not changed in place. With two scenes before, the new
  // one is third and has number 3.
  return { ...script, episodes: [{ ...episode, scenes: [...scenes, scene] }] };
}
