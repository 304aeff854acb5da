import { Refusal } from "../../Refusal";
import { addCharacter, RELATION } from "./addCharacter";
import { addEnding, addEpisode, addEvent, addMood, exampleOf, heroOf } from "./addScenes";
import { type AppScript, isSame, readScript } from "./AppScript";
import { changeGenre } from "./changeGenre";
import { changeGender, changePerson, changeTrait, renamePerson } from "./changePeople";
import {
  changeEpisodeTitle,
  changePlace,
  changeTime,
  changeTitle,
  replaceThing,
  replaceWords,
} from "./changeWords";
import { removeLine, removeScene, removeSpeech } from "./removeParts";
import { sentenceForm } from "./sentenceForm";
import { readInstruction, type Instruction, instructionsIn } from "./Instruction";

/** Gives the changed script, or nothing where something else was asked for. */
type Change = (instruction: Instruction, ...words: string[]) => AppScript | undefined;

const TRAITS =
  "坚强|勇敢|大胆|温柔|善良|开朗|活泼|冷静|冷酷|高冷|聪明|机灵|成熟|稳重|幽默|霸道|腹黑|可爱|单纯|天真|自信|独立|果断|强势|毒舌|傲娇|内向|外向|话多|话少";

/** What can be asked for. Whoever says more is refused: half of what they want would be a wrong change. */
const CHANGES = (
  [
    ["(最后)?(再|多|继续|接着)*(写|加|来|续写?){数}集(，?(讲述?|关于)?{…})?", addEpisode],
    [`(给{})?加一个({}的)?{${RELATION}}(，?(名字)?(叫|取名){})?`, addCharacter],
    ["把(剧本)?标题(改成|改?叫){}", changeTitle],
    ["把剧本(名字(改成|改?叫)|改名为){}", changeTitle],
    ["把(名字(改成|改?叫)|改名为){}", changeEpisodeTitle],
    ["把{}(的名字(改成|改?叫)|改名为){}", renamePerson],
    ["把{}(的性别)?(改成|应该是)一?个?{男|女}(的|人|性|生|孩)*", changeGender],
    ["把{}的(职业|工作|身份|性格|年龄)改成{}", changeTrait],
    [`把{}(的性格)?(应该|再|更|要|变得|改得|写得)*{${TRAITS}}一点?`, changeTrait],
    ["把{}改成(一[个位名])?{}", changePerson],
    ["把(剧本)?(发生)?的?(地点|背景|城市|场景)(改成|放在){}", changePlace],
    ["把(剧本)?(搬到|放到|放在){}(去|里)?", changePlace],
    ["把时间改成{}", changeTime],
    ["把(剧本)?(类型|题材|风格)?改成{}", changeGenre],
    ["{…}", addMood],
    ["删掉(整场|这场)?戏?", removeScene],
    ["删掉[^“]*“{…}”(这?一?句)?(话|台词)?", removeLine],
    ["删掉(所有|全部)?的?{旁白}", removeSpeech],
    ["删掉{}说?的(所有|全部)?(台词|对白|话)", removeSpeech],
    ["加一场{…}(的戏|的情节|的剧情)?", addEvent],
    ["(结尾|结局|最后)?(让|安排){…}", addEvent],
    ["把(结尾|结局|最后)?改成{…}", addEnding],
    ["把(所有|全部)?的?“{…}”改成“{…}”", replaceWords],
    ["把{}改成{}", replaceThing],
  ] satisfies [string, Change][]
).map(([sentence, change]): [RegExp, Change] => [sentenceForm(sentence), change]);

const LONGEST_QUOTE = 40;

type Advice = (instruction: Instruction) => string;

/** What can be done about an instruction that can't be followed. */
const ADVICE: readonly (readonly [RegExp, Advice])[] = [
  [/重写|重新写/, () => "想重写一集的场景，请用“细化剧本”说：重写第1集"],
  [/节奏|拖沓|紧凑/, () => "想让节奏快一点，可以删掉一场戏，比如：删掉第1集第2场"],
  [
    /删|去掉/,
    (instruction) => `可以删掉一场戏，或一句写明的台词，比如：删掉“${lineFor(instruction)}”`,
  ],
  [
    /台词|对白|说话|的话/,
    (instruction) => `台词可以一句一句改，比如：把“${lineFor(instruction)}”改成“……”`,
  ],
  [/让|加|安排/, ({ script }) => `请说出在哪一集，谁做了什么，比如：${exampleOf(script)}`],
  [/改名|名字/, ({ script }) => `请说出谁改叫什么，比如：把${heroOf(script)}改名为小雨`],
  [/./, () => "可以改名字、标题和地点，加一场戏或删一场戏，比如：把第1集的结尾改得更温暖"],
];

/** Changes a script as told, and gives its texts with those episodes that changed. */
export function rewriteScript(sent: unknown, instructions: string) {
  const script = readScript(sent);
  const { episodes, ...texts } = changed(script, instructionsIn(instructions));
  return {
    title: texts.title,
    overview: texts.description,
    genre: texts.genre,
    characters: texts.characters,
    episodes: episodes
      .filter((episode, index) => !isSame(episode, script.episodes[index]))
      .map(({ episodeNumber, id, title, description, scenes }) => ({
        episode_number: episodeNumber,
        id,
        title,
        summary: description,
        scenes,
      })),
  };
}

/** Follows all of the instructions, or none. */
function changed(script: AppScript, instructions: readonly string[]): AppScript {
  let result = script;
  let place = "";
  for (const text of instructions) {
    const instruction = readInstruction(result, text);
    if (place && !instruction.place)
      throw new Refusal(422, `“${text}”是说${place}，还是整部剧？请分开告诉我`);
    place = instruction.place;
    result = follow(instruction, text);
  }
  if (isSame(result, script)) throw new Refusal(422, "剧本里已经是这样了，没有需要改的地方");
  return result;
}

function follow(instruction: Instruction, text: string): AppScript {
  for (const [sentence, change] of CHANGES) {
    const [found, ...words] = sentence.exec(instruction.words) ?? [];
    const result = found !== undefined && change(instruction, ...words.map((word = "") => word));
    if (result) return result;
  }
  const [, advise] = ADVICE.find(([words]) => words.test(text))!;
  const said = text.length > LONGEST_QUOTE ? `${text.slice(0, LONGEST_QUOTE)}…` : text;
  throw new Refusal(422, `没看懂“${said}”要怎么改。${advise(instruction)}`);
}

/** One that the person may mean. */
function lineFor({ episodes, scene, words }: Instruction): string {
  const scenes = scene ? [scene] : episodes.flatMap((episode) => episode.scenes);
  const lines = scenes.flatMap(({ dialogues }) => dialogues);
  const line = lines.find(({ characterName }) => characterName && words.includes(characterName));
  return (line ?? lines[0])?.content ?? "原来的话";
}
