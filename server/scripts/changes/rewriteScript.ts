import { Refusal } from "../../Refusal";
import { ordersNothing } from "../ordersNothing";
import { exampleOf, heroOf } from "./addScenes";
import { type AppScript, isSame, readScript, refuseTooLong } from "./AppScript";
import { CHANGES } from "./changes";
import { type Instruction, readInstruction } from "./Instruction";
import { instructionsIn } from "./instructionsIn";
import { quoteSpeech } from "./quoteSpeech";

/** "第2集第1场改到医院，时间改成晚上" */
const OF_SCENE = /^(?:把|将)?(?:时间|地点)/;
const LONGEST_QUOTE = 40;
/** Each instruction goes through the whole script, and the server answers nobody else meanwhile. */
const MOST_INSTRUCTIONS = 10;

type Advice = (instruction: Instruction) => string;

/** What can be done about an instruction that can't be followed. */
const ADVICE: readonly (readonly [RegExp, Advice])[] = [
  [
    /改回|恢复|还原|撤[销回]/,
    ({ words }) => {
      const [, former = "雾里有人"] = /^改回《?([^的来去原》]{2,})/.exec(words) ?? [];
      return `以前的样子我不记得，请说把什么改成什么，比如：把标题改成《${former}》`;
    },
  ],
  [/重写|重新写/, () => "可以重写一集、其中一场，或者对白，比如：重写第1集第2场"],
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
  [
    /改名|名字/,
    ({ script }) => `请说出谁改叫什么，比如：把${heroOf(script)}改名为小雨。换片名可以说：换个标题`,
  ],
  [/./, () => "可以改名字、标题和地点，加一场戏或删一场戏，比如：把第1集的结尾改得更温暖"],
];

/** Changes a script as told, and gives its texts with those episodes that changed. */
export function rewriteScript(sent: unknown, instructions: string) {
  const script = readScript(sent);
  refuseTooLong(JSON.stringify(script).length);
  const { episodes, ...texts } = changed(script, instructionsIn(quoteSpeech(instructions, script)));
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

/** Follows all of the instructions, or none, and then says which one is to blame. */
function changed(script: AppScript, instructions: readonly string[]): AppScript {
  const idle = instructions.find(ordersNothing);
  if (idle !== undefined || instructions.length === 0) {
    const clause = idle?.split("，").find(ordersNothing) ?? idle;
    const said = clause ? `“${shortened(clause)}”` : "这句话";
    throw new Refusal(422, `${said}没有说要改什么，所以剧本没有改动。想改哪里，请直接说`);
  }
  if (instructions.length > MOST_INSTRUCTIONS)
    throw new Refusal(422, `一次最多改 ${MOST_INSTRUCTIONS} 处，请分几次说`);
  let result = script;
  let place = "";
  for (const said of instructions) {
    const text = OF_SCENE.test(said) ? place + said : said;
    try {
      const instruction = readInstruction(result, text);
      if (place && !instruction.place)
        throw new Refusal(422, `“${text}”是说${place}，还是整部剧？请分开告诉我`);
      place = instruction.place;
      result = follow(instruction, text);
    } catch (problem) {
      throw instructions.length > 1 && problem instanceof Refusal
        ? new Refusal(422, withBlame(problem.message, shortened(text)))
        : problem;
    }
  }
  if (isSame(result, script)) throw new Refusal(422, "剧本里已经是这样了，没有需要改的地方");
  return result;
}

function follow(instruction: Instruction, text: string): AppScript {
  for (const form of CHANGES.flat()) {
    const result = form.follow(instruction);
    if (result) return result;
  }
  const [, advise] = ADVICE.find(([words]) => words.test(text))!;
  throw new Refusal(422, `没看懂“${shortened(text)}”要怎么改。${advise(instruction)}`);
}

/** Of several wishes, the others must be said again. */
const withBlame = (problem: string, said: string) =>
  `${problem.includes(said) ? "" : `“${said}”：`}${problem}。一起说的其他改动也没有做，请分开再说一遍`;

const shortened = (text: string) =>
  text.length > LONGEST_QUOTE ? `${text.slice(0, LONGEST_QUOTE)}…` : text;

/** One that the person may mean. */
function lineFor({ episodes, scene, words }: Instruction): string {
  const scenes = scene ? [scene] : episodes.flatMap((episode) => episode.scenes);
  const lines = scenes.flatMap(({ dialogues }) => dialogues);
  const line = lines.find(({ characterName }) => characterName && words.includes(characterName));
  return (line ?? lines[0])?.content ?? "原来的话";
}
