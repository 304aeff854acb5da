/*
 * Changes how people speak when a request mentions their lines: more, less, shorter, in another
 * mood or rewritten. `changeSpeech` filters the request, finds the speakers and narrows the
 * episodes, and then the first matching entry of `WISHES` picks the function that does the work.
 * All of these share the predicate `isMeant`, which tells whose lines may change. An undefined
 * result passes the request on to the forms that come later in changes.ts.
 */
import { SPEECH } from "../saidOfText";
import { literal } from "../story/patternOf";
import { sentencesOf } from "../story/sentencesOf";
import { SURNAME } from "../story/surnames";
import { moodIn } from "../story/tales";
import { NARRATORS } from "./addLine";
import { intensify, lengthen } from "./addScenes";
import { type AppLine, type AppScript, firstScene, latestWritten } from "./AppScript";
import { inTone } from "./changeTone";
import { Declined } from "./Declined";
import type { Form } from "./Form";
import { inScenes, type Instruction } from "./Instruction";
import { rewriteSpeech } from "./rewriteEpisodes";

/** Asks for what the screenwriter can't write, such as a dialect, rhymes or another point of view. */
const MANNER =
  /流行语|网络[用语]|有梗|方言|[东西南北川京粤沪]话|四川|粤语|古[风文]|文言|古代人|古装腔|半文半白|英[文语]|日[文语]|诗意|押韵|第[一二]人称|角度|视角|金句/;

/**
 * The form takes any words without an opening quotation mark, so `changeSpeech` itself has to
 * reject what isn't about speech.
 */
export const SPEECH_FORMS: readonly Form[] = [
  [
    "{[^“]+}",
    changeSpeech,
    "第1集的台词口语化一点",
    "重写第1集第2场的对白",
    "唐豆的话太多了",
    "台词再短一点",
    "第1集林夏说话再狠一点",
  ],
];

const OF_ALL = /整|全|所有|每/;
const STRANGER = new RegExp(
  `^(${SURNAME}\\p{Script=Han}{1,2}?)(?:的?(?:台词|对白|话|语气)|说话)`,
  "u",
);
const ASKED = /怎么|为什么|哪|[：:]/;

type SpeechChange = (
  instruction: Instruction,
  isMeant: (line: AppLine) => boolean,
  said: string,
) => AppScript | undefined;

/** Wished manners of speaking, and the mood that comes closest. */
const VOICES: readonly (readonly [wish: RegExp, mood: string])[] = [
  [/狠|犀利|凶|毒|冲|硬|强|激烈|霸[气道]|生气|火爆/, "争吵"],
  [/糙|粗|直|豪爽/, "直爽"],
  [/天真|可爱|萌|孩子气|奶/, "天真"],
  [/冷|淡|酷|沉稳|严肃|正经/, "平静"],
  [/软|柔|客气|礼貌|暖|和气|亲切/, "温暖"],
  [/痞|皮|贫|欠|活泼|俏皮|风趣/, "搞笑"],
];

/** The first match counts. */
const WISHES: readonly (readonly [wish: RegExp, change: SpeechChange])[] = [
  [/太少|多?来一?[点些]|不够多|[加来][几两三]句|多一?[点些]|长一?[点些]|加一?[点些]/, speakMore],
  [/太多|点多|多了|太密|少|[删砍减]|一半/, speakLess],
  [/短|精[简炼练]|简[洁单]|压缩|干脆|利落|有力|啰嗦|冗长|拖沓/, speakBriefly],
  [/[点些]$|要|[更再]|太|别/, speakInTone],
  [/./, speakAnew],
];
const TOO_MUCH = /太|别|不要|有点|少/;
const SMOOTHER =
  /重新?写|换一?[种个]|文绉|书面|做作|中二|油|浮夸|矫情|尬|肉麻|奇怪|生硬|假|自然|口语|通俗|白话|地气|生活|流畅|通顺|顺|真实|写实|生动|精彩|好[听看]|更好|改/;

function changeSpeech(said: Instruction, words: string): AppScript | undefined {
  if (!SPEECH.test(words) || MANNER.test(words) || ASKED.test(words)) return undefined;
  const { script, place } = said;
  const speakers = speakersIn(words, script);
  // Without a place, a speaker or a word such as 所有, the change is limited to the episodes that
  // `latestWritten` picks.
  const isOfLatest = !place && speakers.length === 0 && !OF_ALL.test(words);
  const instruction = isOfLatest ? { ...said, episodes: latestWritten(script) } : said;
  const isMeant = ({ characterName = "" }: AppLine) =>
    speakers.length === 0 || speakers.includes(characterName);
  // This must come before the change, which would find no lines to work on and leave the script as
  // it was.
  refuseSilent(instruction, speakers, isMeant);
  // The order of `WISHES` decides: 太少 asks for more before the plain 少 can ask for less, and 再短一点
  // is caught by 短 before the final 点 would make it a question of tone.
  const [, change] = WISHES.find(([wish]) => wish.test(words)) ?? [];
  return change?.(instruction, isMeant, words);
}

function refuseSilent(
  { script, place, words, episodes }: Instruction,
  [who]: readonly string[],
  isMeant: (line: AppLine) => boolean,
): void {
  // A surname followed by one or two characters counts as a stranger only if the script's
  // description mentions it and no known speaker was found.
  const [, stranger] = (!who && STRANGER.exec(words)) || [];
  if (stranger && script.description?.includes(stranger))
    throw new Declined(`人物里没有“${stranger}”`, `加一个角色，${stranger}`);
  const lines = episodes.flatMap(({ scenes }) => scenes.flatMap(({ dialogues }) => dialogues));
  if (who && !lines.some(isMeant))
    throw new Declined(
      `${place}${who}还没有台词，可以加一句`,
      `${firstScene({ ...script, episodes })}让${who}说“我们回家。”`,
    );
}

/** Finds the people whose lines are meant: "苏曼跟小鹿说的话" are 苏曼's. */
function speakersIn(said: string, { characters }: AppScript): readonly string[] {
  // An empty result means that nobody is named, which `changeSpeech` takes as everybody.
  const isAddressed = (name: string) => new RegExp(`[对跟向]${literal(name)}[说讲]`).test(said);
  return [...characters.map(({ name }) => name), ...NARRATORS].flatMap((name) =>
    name && said.includes(name) && !isAddressed(name) ? name : [],
  );
}

function speakMore(instruction: Instruction, _isMeant: unknown, said: string) {
  // Who speaks plays no part here: a mood in the words intensifies the scenes, and anything else
  // lengthens them.
  const mood = moodIn(said);
  return mood ? intensify(instruction, mood.name) : lengthen(instruction);
}

/** Lines with an emotion or an action stay. */
function speakLess(instruction: Instruction, isMeant: (line: AppLine) => boolean): AppScript {
  return inScenes(instruction, (scene) => {
    const lines = scene.dialogues.filter(isMeant);
    // One line per scene goes, the first that qualifies. With a single meant line `spare` is
    // false, and with no plain line it is undefined, so the filter then keeps everything and
    // nobody falls silent.
    const spare = lines.length > 1 && lines.find(({ emotion, action }) => !emotion && !action);
    return { ...scene, dialogues: scene.dialogues.filter((line) => line !== spare) };
  });
}

/** Cuts lines to one sentence: their question, or else their first sentence. */
function speakBriefly(instruction: Instruction, isMeant: (line: AppLine) => boolean): AppScript {
  return withLines(instruction, isMeant, (lines) =>
    lines.map((line) => {
      const sentences = sentencesOf(line.content ?? "");
      // A line without any sentence keeps its content.
      const content = sentences.find((each) => /[？?]$/.test(each)) ?? sentences[0] ?? line.content;
      return { ...line, content };
    }),
  );
}

function speakInTone(instruction: Instruction, isMeant: (line: AppLine) => boolean, said: string) {
  const mood = VOICES.find(([wish]) => wish.test(said))?.[1] ?? moodIn(said)?.name;
  if (!mood) return speakAnew(instruction, isMeant, said);
  // A complaint turns the mood around: 太凶了 finds 争吵 and gives 温暖, while 别太可爱 finds 天真 and gives
  // 平静.
  const tone = !TOO_MUCH.test(said) ? mood : mood === "争吵" ? "温暖" : "平静";
  return withLines(instruction, isMeant, (lines) => inTone(lines, tone));
}

/** `rewriteSpeech` can't rewrite the lines of only one speaker. */
function speakAnew(instruction: Instruction, isMeant: (line: AppLine) => boolean, said: string) {
  // The rewrite covers whole episodes, so a single line of somebody who isn't meant rules it out.
  const isOfAll = instruction.episodes.every(({ scenes }) =>
    scenes.every(({ dialogues }) => dialogues.every(isMeant)),
  );
  return isOfAll && (SMOOTHER.test(said) || TOO_MUCH.test(said))
    ? rewriteSpeech(instruction)
    : undefined;
}

function withLines(
  instruction: Instruction,
  isMeant: (line: AppLine) => boolean,
  change: (lines: readonly AppLine[]) => readonly AppLine[],
): AppScript {
  return inScenes(instruction, (scene) => {
    // `change` must return as many lines as it gets, in the same order, because each meant line is
    // replaced by the next one from this queue. The copy is needed since `shift` empties it.
    const changed = [...change(scene.dialogues.filter(isMeant))];
    return {
      ...scene,
      dialogues: scene.dialogues.map((line) => (isMeant(line) ? changed.shift()! : line)),
    };
  });
}
