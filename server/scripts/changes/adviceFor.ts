/*
 * Answers an instruction that can't be followed: one sentence on what is possible, then examples
 * to say instead, built from the script at hand. adviceFor tries the rows of an ordered table
 * against what was said, and the first match fills its examples with the hero, the first scene,
 * episode numbers or actual lines of dialogue. limitFor is a separate lookup for wishes that no
 * wording could fulfil, and gives undefined when none of its patterns fits.
 */
import { turned } from "../story/writeScenes";
import { exampleOf, heroOf } from "./addScenes";
import { firstScene } from "./AppScript";
import { unusedName } from "./changePeople";
import type { Instruction } from "./Instruction";

/** What can be done, and then examples of it. */
type Advice = (instruction: Instruction) => readonly [advice: string, ...examples: string[]];

/** By what an instruction says that can't be followed. */
const ADVICE: readonly (readonly [RegExp, Advice])[] = [
  [
    /改回|恢复|还原|撤[销回]/,
    ({ words }) => {
      // "改回雾里有人" yields 雾里有人 for the example. "改回原来的" yields nothing, since 原 is shut out of the
      // capture, and the default title is used.
      const [, former = "雾里有人"] = /^改回《?([^的来去原》]{2,})/.exec(words) ?? [];
      return ["以前的样子我不记得，请说把什么改成什么", `把标题改成《${former}》`];
    },
  ],
  [
    /集(?:的?[前后]面?|中间|之间|[之以][前后])[^，]*一?集/,
    ({ script }) => ["新的一集只能加在最后", `再写一集，讲${heroOf(script)}第一次见到大海`],
  ],
  [
    /重写|重新写/,
    ({ script }) => ["可以重写一集、其中一场，或者对白", `重写${firstScene(script)}`],
  ],
  [
    /节奏.*(?:慢(?!了)|太快)|太赶/,
    ({ episodes }) => [
      "想让节奏慢一点，可以多写一场",
      ...episodes.map(({ episodeNumber }) => `第${episodeNumber}集再加一场戏`),
    ],
  ],
  [
    /节奏|拖沓|紧凑/,
    ({ episodes }) => [
      "想让节奏快一点，可以缩短一集",
      ...episodes.map(({ episodeNumber }) => `第${episodeNumber}集短一点`),
    ],
  ],
  [
    /删|去掉/,
    (instruction) => [
      "可以删掉一场戏，或一句写明的台词",
      ...linesFor(instruction).map((line) => `删掉“${line}”`),
    ],
  ],
  [
    /台词|对白|说话|的话/,
    (instruction) => [
      "台词可以一句一句改",
      ...linesFor(instruction).map((line) => `把“${line}”改成“……”`),
    ],
  ],
  [/标题|片名|剧名/, () => ["可以让我换一个，或者说出新的", "换个标题", "把标题改成《雾里有人》"]],
  [
    /旁白/,
    ({ episodes }) => [
      "旁白请写出原话",
      `第${episodes[0]?.episodeNumber}集开头加一段旁白：“那年的雨下了很久。”`,
    ],
  ],
  [
    /[加写来续][^，第]{0,3}集/,
    ({ script }) => ["请说出新的一集讲什么", `再写一集，讲${heroOf(script)}第一次见到大海`],
  ],
  [/让|加|安排/, (instruction) => ["请说出在哪一集，谁做了什么", exampleOf(instruction)]],
  [
    /改名|名字/,
    ({ script }) => [
      "请说出谁改叫什么，或者要换片名",
      `把${heroOf(script)}改名为${unusedName(script)}`,
    ],
  ],
  [
    /./,
    (instruction) => [
      "可以说谁在哪一集做了什么，或者哪里要什么样的气氛",
      ...turned(additionsFor(instruction), instruction.words.length),
    ],
  ],
];

/**
 * The rows are tried from the top, so narrow patterns must stay above wide ones: "节奏太快" has to
 * meet the slowing row before the general 节奏 row, while "节奏慢了" skips the former through its
 * lookahead. The assertion holds because the last pattern matches any character; what was said
 * must therefore not be empty.
 */
export const adviceFor = (instruction: Instruction, said: string) =>
  ADVICE.find(([words]) => words.test(said))![1](instruction);

/** Whoever tries one of these loses nothing. */
const additionsFor = (instruction: Instruction) => [
  `把第${instruction.episodes.at(-1)?.episodeNumber}集的结尾改得更温暖`,
  exampleOf(instruction),
];

/** What is understood and can't be done. */
const LIMITS: readonly (readonly [RegExp, string])[] = [
  [
    /顺序|调换|对调|分成|拆成|合并|合成|提前|(?:放|挪|移|搬|调|提)到?[^，]{0,8}(?:[之以]?[前后]面?$|最[前后]|开头|结尾|第.{1,3}[集场])/,
    "集和场还不能换顺序、拆开或合并，所以剧本没有改动",
  ],
];

/**
 * "把第一场放到最后" matches through 放到 followed by 最后.
 */
export const limitFor = (said: string): string | undefined =>
  LIMITS.find(([words]) => words.test(said))?.[1];

/** Those that the person may mean. */
function linesFor({ episodes, scene, words }: Instruction): readonly string[] {
  // A named scene narrows the choice; otherwise the lines come from all scenes of the episodes the
  // instruction covers.
  const scenes = scene ? [scene] : episodes.flatMap((episode) => episode.scenes);
  const lines = scenes.flatMap(({ dialogues }) => dialogues);
  const theirs = lines.filter(
    ({ characterName }) => characterName && words.includes(characterName),
  );
  // Falls back to everybody's lines when no speaker is mentioned in the words. Empty content
  // becomes an empty array, which flatMap drops, so no example quotes nothing.
  return (theirs.length > 0 ? theirs : lines).flatMap(({ content }) => content || []);
}
