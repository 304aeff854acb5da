/*
 * Picks a sentence of advice and some example requests for a user who should put a wish
 * differently. The table is searched from the top, so an entry also shields the broader ones below
 * it, and moving one can change the answer to many requests. If no entry fits, adviceFor falls
 * back on the character or place that was mentioned. The examples are filled with the user's own
 * quotations, characters, episodes and lines, so that they can be said as they stand. Apart from
 * this, limitFor recognizes wishes to rearrange the story and answers them with one fixed
 * sentence.
 */
import { SPEECH } from "../saidOfText";
import { playersIn } from "../story/teller";
import { type AppEpisode, firstScene } from "./AppScript";
import { unusedName } from "./changePeople";
import { isLong, storyIn } from "./eventIn";
import { exampleOf, heroOf } from "./exampleOf";
import type { Instruction } from "./Instruction";

/**
 * The list may be empty, for instance when lines are wanted as examples and none are written yet.
 */
type Examples = (instruction: Instruction) => readonly string[];

/** The first entry that fits the request counts. */
const ADVICE: readonly (readonly [about: RegExp, advice: string, examples: Examples])[] = [
  [
    /(?:不要|别)[^“]{0,4}“/,
    "请说出换成什么",
    (instruction) => [`把${quotedIn(instruction)}改成“……”`],
  ],
  [
    /(?:[写来加添]|字|台词)[^“]{0,8}“/,
    "这句话由谁来说",
    (instruction) => [sayingOf(instruction, quotedIn(instruction))],
  ],
  [
    /改回|恢复|还原|撤[销回]/,
    "说“撤销”可以撤回我刚做的修改，更早的请说把什么改成什么",
    ({ words }) => [
      `把标题改成《${/^改回《?([^的来去原》]{2,})/.exec(words)?.[1] ?? "雾里有人"}》`,
    ],
  ],
  [/错别?字|标点|语病|[逗句]号|感叹号|省略号/, "错字得请您指出来", rewordings],
  [
    /简介|梗概|概要|概述/,
    "简介请说出新的",
    ({ script, place }) => [`${place}简介改成${heroOf(script)}等一封旧信`],
  ],
  [
    /旁白/,
    "旁白可以都不要，也可以写出原话",
    ({ place, words }) => [
      ...(/[多少删]/.test(words) ? [`${place}旁白都不要了`] : []),
      ...[place || "第1集", "第1集"].map((where) => `${where}开头加一段旁白：“那年的雨下了很久。”`),
    ],
  ],
  [
    /集(?:的?[前后]面?|中间|之间|[之以][前后])[^，]*一?集|^中间[^，]{0,2}一集|[加写来续][^，第]{0,3}集/,
    "新的一集加在最后，请说出讲什么",
    ({ script, words }) => [
      `再写一集，讲${/一集，?(?:[讲写]|关于)+(.+)/.exec(words)?.[1] ?? `${heroOf(script)}第一次见到大海`}`,
    ],
  ],
  [
    /[加来]一?句|多说|独白|心声|心里话/,
    "请写出要说的话",
    (instruction) => [sayingOf(instruction, "“我们回家。”")],
  ],
  [/[一那这]句/, "请说出新的一句", ({ place }) => [`${place}最后一句台词改成“我们回家。”`]],
  [
    /^改?叫/,
    "是谁改叫这个，还是片名",
    ({ words }) => [`标题改成《${words.replace(/^改?叫/, "")}》`],
  ],
  [
    /标题|片名|剧名|题目|叫(?:啥|什么)/,
    "标题可以让我换一个，也可以直接说出新的",
    ({ place }) => [`把${place}标题改成《雾里有人》`, "第1集的标题改成《雾里有人》"],
  ],
  [
    /节奏.*慢(?!了)|太快|慢一?点|太赶|仓促|突然|[更再写加]长|太短|长一?点|详细|细[腻致节]|丰富/,
    "可以给一集多写一场戏",
    ofEach("再加一场戏"),
  ],
  [
    /节奏|拖沓|拖拉|有点拖|紧凑|太慢|太[多长]|少一?[点些]|短一?[点些]|啰嗦|冗长|分钟|\d字|字以内|时长|字数/,
    "长短要看有几场戏，可以加一场或少一场",
    ofEach("短一点"),
  ],
  [
    /删|去掉/,
    "可以删掉一场戏，或一句写明的台词",
    (instruction) => linesFor(instruction).map((line) => `删掉“${line}”`),
  ],
  [SPEECH, "这种写法我还不会，不过台词可以一句一句改", rewordings],
  [
    /重写|重新写|润色|优化|完善|打磨|修改|改改|描写|环境|动作|镜头|画面/,
    "可以重写一集、其中一场，或者对白",
    ({ script }) => [`重写${firstScene(script)}`],
  ],
  [
    /平|闷|无聊|没意思|没劲|水了?$|单调|老套|俗|高潮|精彩|吸引|抓人|悬念|冲突/,
    "可以加一场有意思的戏",
    (instruction) => [
      `第${instruction.episodes.at(-1)?.episodeNumber}集加个反转`,
      ...ofEach("加一场吵架的戏")(instruction),
    ],
  ],
  [/让(?!人)|加|安排/, "请说出在哪一集，谁做了什么", (instruction) => [exampleOf(instruction)]],
  [
    /类型|题材/,
    "类型可以是古装、奇幻、科幻、悬疑、青春、职场、喜剧、家庭或爱情",
    () => ["类型改成喜剧", "类型改成爱情"],
  ],
  [
    /风格|基调|调性|文艺|气氛|氛围/,
    "这种风格我还不会，会的有温暖、搞笑、甜蜜、悲伤和紧张",
    () => ["整体再温暖一点", "结尾再温暖一点"],
  ],
  [
    /结尾|结局|最后/,
    "结尾可以直接说发生什么",
    ({ script }) => [`结局改成${heroOf(script)}回到了家`],
  ],
  [
    /改名|名字/,
    "请说出谁改叫什么，或者要换片名",
    ({ script, place }) => [
      place ? `${place}标题改成《雾里有人》` : `把${heroOf(script)}改名为${unusedName(script)}`,
    ],
  ],
];

export function adviceFor(instruction: Instruction, said: string): readonly [string, ...string[]] {
  // Order matters for close wordings. "节奏慢一点" stops at the entry that offers another scene, but
  // "节奏太慢了" fails its "慢(?!了)" and reaches the next one, which offers "短一点".
  const [, advice, examples] = ADVICE.find(([about]) => about.test(said)) ?? [];
  if (advice && examples) return [advice, ...examples(instruction)];
  const { script, place } = instruction;
  const [first] = playersIn(said, script.characters);
  // The first player counts only if the name really stands in the text.
  const who = first?.name && said.includes(first.name) ? first.name : undefined;
  // A long text that reads as an event lacks nothing but its place, so it is handed back with the
  // last episode put before it.
  if (!place && isLong(said) && storyIn(said, script))
    return ["放在哪一集", `第${script.episodes.at(-1)?.episodeNumber}集，${said}`];
  const example = exampleOf(instruction, who);
  // A person takes precedence over a place: with "林夏" the answer begins "林夏想怎么改", and with neither
  // it begins "想改哪里、怎么改".
  const subject = who ?? place;
  return [
    `${subject ? `${subject}想` : "想改哪里、"}怎么改，请说得具体一点`,
    ...(who && !place ? [`${who}再勇敢一点`, example] : [example]),
  ];
}

/**
 * Keeps the quotation marks, so callers insert the result without adding their own. The dots serve
 * as a blank if nothing is quoted.
 */
const quotedIn = ({ words }: Instruction): string => /“[^“”]+”/.exec(words)?.[0] ?? "“……”";

function sayingOf({ script, place, words }: Instruction, quoted: string): string {
  // Goes by the order of the cast, not of the words: if two names are mentioned, the character
  // listed earlier speaks.
  const speaker = script.characters.find(({ name }) => name && words.includes(name))?.name;
  return `${place || firstScene(script)}让${speaker ?? heroOf(script)}说${quoted}`;
}

/**
 * Gives one example for each episode of the instruction, such as "第1集短一点" and "第2集短一点".
 */
function ofEach(request: string): Examples {
  return ({ episodes }: { readonly episodes: readonly AppEpisode[] }) =>
    episodes.map(({ episodeNumber }) => `第${episodeNumber}集${request}`);
}

function rewordings(instruction: Instruction): readonly string[] {
  return linesFor(instruction).map((line) => `把“${line}”改成“……”`);
}

/**
 * The lookahead rejects any text with an opening quotation mark, because words like "合并" may
 * belong to a quoted line. "把第3集放到第1集前面" matches through "放到" followed by "第1集".
 */
const REARRANGES =
  /^(?!.*“).*(?:顺序|调换|对调|分成|拆成|合并|合成|提前到|(?:放|挪|移|搬|调|提)到?[^，]{0,8}(?:[之以]?[前后]面?$|最[前后]|开头|结尾|第.{1,3}[集场]))/;

export const limitFor = (said: string): string | undefined =>
  REARRANGES.test(said) ? "集和场还不能换顺序、拆开或合并，所以剧本没有改动" : undefined;

function linesFor({ episodes, scene, words }: Instruction): readonly string[] {
  const scenes = scene ? [scene] : episodes.flatMap((episode) => episode.scenes);
  const lines = scenes.flatMap(({ dialogues }) => dialogues);
  // Lines of the characters named in the request are preferred. If nobody is named, or those named
  // say nothing, all lines in range are offered.
  const theirs = lines.filter(
    ({ characterName }) => characterName && words.includes(characterName),
  );
  // The empty array makes flatMap drop lines without content.
  return (theirs.length > 0 ? theirs : lines).flatMap(({ content }) => content || []);
}
