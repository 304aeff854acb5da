import { WORLDS, type World } from "./worlds";

export interface Wish {
  readonly world: World;
  /** The first sentence: the person's own idea, if there is one. May name the cast by letter. */
  readonly idea: string;
  readonly title: string | undefined;
  readonly episodeCount: number;
  /** The hero's name first. */
  readonly names: readonly string[];
}

const EPISODES = { usual: 8, fewest: 3, most: 24 };
const SHORTEST_IDEA = 8;
const LONGEST_IDEA = 60;

const DIGITS = "零一二三四五六七八九";
const COUNT = /(\d+|[一二两三四五六七八九十]+)\s*集/;
const TITLE = /《([^》]{1,30})》/;
const NAMED =
  /(?:女主|男主|主角|主人公)角?(?:的名字)?(?:叫做?|名叫|是叫)([\p{Script=Han}]{2,4}?)(?=[，。、；！？,.;!?\s和与是在的]|$)/gu;

/** What an idea is not: the asking, the length, the names, the kind of text. */
const AROUND_THE_IDEA = [
  /^(你好|请|麻烦|帮我|给我|为我|我想要?|我要|想要?|来)+/,
  /^(写|创作|生成|做|编|看|来)?(一[个部篇段]|个|部)?/,
  /共?(\d+|[一二两三四五六七八九十]+)\s*集的?/,
  NAMED,
  TITLE,
  /的?(微?短剧|剧本|故事|大纲|电视剧)/g,
  /^[\s，,：:]*(关于|讲述?|说的?是|名为|叫做?)/,
];

/** Finds in a request, as people write it, what the story is to be. */
export function readWish(request: string): Wish {
  const text = request.trim();
  const world = WORLDS.find(({ words }) => words.test(text)) ?? WORLDS.at(-1)!;
  return {
    world,
    idea: ideaIn(text) ?? world.opener,
    title: TITLE.exec(text)?.[1],
    episodeCount: episodeCountIn(text),
    names: [...text.matchAll(NAMED)].map(([, name]) => name!),
  };
}

function ideaIn(text: string): string | undefined {
  const [first = ""] = AROUND_THE_IDEA.reduce((rest, around) => rest.replace(around, ""), text)
    .split(/[。！？!?\n]/)
    .map((clause) => clause.replace(/^[\s，,、；;：:]+|[\s，,、；;：:]+$/g, ""))
    .filter(Boolean);
  if (!first) return undefined;
  const idea = [...first].slice(0, LONGEST_IDEA).join("");
  if (idea.length >= SHORTEST_IDEA) return `${idea}——这是{A}的故事`;
  // A word or two name a kind of story, unless they say what it is about.
  return text.includes("关于") ? `这是一个关于“${idea}”的故事` : undefined;
}

function episodeCountIn(text: string): number {
  const count = numberFrom(COUNT.exec(text)?.[1] ?? "") || EPISODES.usual;
  return Math.min(Math.max(count, EPISODES.fewest), EPISODES.most);
}

/** Reads "12" and "十二"; 0 for no number. */
function numberFrom(text: string): number {
  if (/^\d+$/.test(text)) return Number(text);
  const [tens, units] = text.includes("十") ? text.split("十") : ["零", text];
  return (tens ? digit(tens) : 1) * 10 + (units ? digit(units) : 0);
}

const digit = (character: string) => DIGITS.indexOf(character.replace("两", "二"));
